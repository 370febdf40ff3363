import {
  CommonActions,
  StackActions,
  type NavigationProp,
  type ParamListBase,
} from "@react-navigation/native";
import type { RouteParams } from "./params";
import { GlobalRoutes, type Tabs, type TabScreens } from "./routes";

type Navigation = Pick<NavigationProp<ParamListBase>, "getParent" | "getState" | "dispatch">;

/** What a route takes: left out only where it needs nothing. */
type Given<Name extends keyof RouteParams> = undefined extends RouteParams[Name]
  ? [params?: RouteParams[Name]]
  : [params: RouteParams[Name]];

/**
 * Opens a screen inside a tab from anywhere. What lies over the tabs goes, and the tab's first screen
 * lies beneath the new one. A screen that shows the same thing already is returned to.
 */
export function openInTab<Tab extends Tabs, Name extends TabScreens[Tab]>(
  navigation: Navigation,
  tab: Tab,
  screen: Name,
  ...[params]: Given<Name>
): void {
  const inTab = { screen, params, initial: false, pop: true };
  showTabs(navigation, { screen: tab, params: inTab } as RouteParams["GlobalTabs"]);
}

/** Back to the tabs from whatever lies over them, each as it was left. */
export function showTabs(navigation: Navigation, params?: RouteParams["GlobalTabs"]): void {
  const root = getRoot(navigation);
  const name = GlobalRoutes.Tabs;
  // A screen that was opened by its address has no tabs beneath it.
  const areThere = root.getState()?.routes.some((route) => route.name === name);
  root.dispatch(
    areThere
      ? CommonActions.navigate(name, params, { pop: true })
      : CommonActions.reset({ index: 0, routes: [{ name, params }] }),
  );
}

/** Back to a screen that lies beneath this one, or else to it in place of this one. It keeps params that aren't given. */
export function returnTo<Name extends keyof RouteParams>(
  navigation: Pick<Navigation, "dispatch">,
  screen: Name,
  ...[params]: Given<Name>
): void {
  navigation.dispatch(StackActions.popTo(screen, params, { merge: true }));
}

/** The stack that holds all others. */
export function getRoot<Any extends Pick<Navigation, "getParent">>(
  navigation: Any,
): Any | Navigation {
  let root: Any | Navigation = navigation;
  for (let parent = root.getParent(); parent; parent = root.getParent()) root = parent;
  return root;
}
