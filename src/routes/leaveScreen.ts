import { CommonActions, type NavigationProp, type ParamListBase } from "@react-navigation/native";
import { getRoot } from "./openInTab";
import type { RouteParams } from "./params";
import { GlobalRoutes, Routes } from "./routes";

type Navigation = Pick<
  NavigationProp<ParamListBase>,
  "canGoBack" | "goBack" | "getParent" | "getState" | "dispatch"
>;

/**
 * Goes back from any screen. A screen that was opened by its address has none beneath it, so the tabs are opened
 * instead, or the landing screen if the user is signed out.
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
