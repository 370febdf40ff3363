import { CommonActions, type NavigationProp, type ParamListBase } from "@react-navigation/native";
import { GlobalRoutes } from "./routes";

/**
 * The way back from any screen. A screen that was opened by its address has nothing behind it,
 * so leaving it leads to the tabs.
 */
export function leaveScreen(navigation: Pick<NavigationProp<ParamListBase>, "canGoBack" | "goBack" | "getParent" | "dispatch">) {
  if (navigation.canGoBack()) {
    navigation.goBack();
    return;
  }
  let root = navigation;
  for (let parent = root.getParent(); parent; parent = root.getParent()) root = parent;
  root.dispatch(CommonActions.reset({ index: 0, routes: [{ name: GlobalRoutes.Tabs }] }));
}
