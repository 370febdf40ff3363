import {
  CommonActions,
  StackActions,
  type NavigationProp,
  type ParamListBase,
} from "@react-navigation/native";
import type { RouteParams } from "./params";
import { GlobalRoutes, type Tabs, type TabScreens } from "./routes";

type Navigation = Pick<NavigationProp<ParamListBase>, "getParent" | "getState" | "dispatch">;

/** A route's params. They can only be left out if the route needs none. */
type Given<Name extends keyof RouteParams> = undefined extends RouteParams[Name]
  ? [params?: RouteParams[Name]]
  : [params: RouteParams[Name]];

/**
 * Opens a screen inside a tab from anywhere. Closes the screens over the tabs, and puts the tab's first screen beneath
 * the new one. Returns to a screen that already shows the same thing.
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

/** Closes the screens over the tabs. Each tab is as it was left. */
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

/** Returns to a screen beneath this one, or replaces this one with it. Params that aren't given stay as they were. */
export function returnTo<Name extends keyof RouteParams>(
  navigation: Pick<Navigation, "dispatch">,
  screen: Name,
  ...[params]: Given<Name>
): void {
  navigation.dispatch(StackActions.popTo(screen, params, { merge: true }));
}

/** The outermost navigator. */
export function getRoot<Any extends Pick<Navigation, "getParent">>(
  navigation: Any,
): Any | Navigation {
  let root: Any | Navigation = navigation;
  for (let parent = root.getParent(); parent; parent = root.getParent()) root = parent;
  return root;
}
