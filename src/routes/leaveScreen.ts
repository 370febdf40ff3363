import { CommonActions, type NavigationProp, type ParamListBase } from "@react-navigation/native";
import { getRoot } from "./openInTab";
import type { RouteParams } from "./params";
import { GlobalRoutes, Routes } from "./routes";

type Navigation = Pick<
  NavigationProp<ParamListBase>,
  "canGoBack" | "goBack" | "getParent" | "getState" | "dispatch"
>;

/**
 * The way back from any screen. A screen that was opened by its address has nothing behind it,
 * so leaving it leads to the tabs, or to the landing screen while signed out.
 */
export function leaveScreen(navigation: Navigation, tab?: RouteParams["GlobalTabs"]) {
  if (navigation.canGoBack()) {
    navigation.goBack();
    return;
  }
  const root = getRoot(navigation);
  const isSignedOut = root.getState()?.routeNames.includes(Routes.LandingScreen);
  const target = isSignedOut
    ? { name: Routes.LandingScreen }
    : { name: GlobalRoutes.Tabs, params: tab };
  root.dispatch(CommonActions.reset({ index: 0, routes: [target] }));
}
