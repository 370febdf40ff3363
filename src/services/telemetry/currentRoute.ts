import type { NavigationProp, NavigationState, ParamListBase } from "@react-navigation/native";
import { getActiveRoute, getFocusedRoutes, type ActiveRoute } from "#/routes/activeRoute";
import { Tabs } from "#/routes/routes";
import { loggedRouteParams, type RouteData } from "./routeData";

export interface CurrentRouteLogInfo {
  currentRoute: ActiveRoute;
  currentTab?: Tabs;
  paramsToLog: RouteData;
}

const tabs: readonly string[] = Object.values(Tabs);
const isTab = (name: string): name is Tabs => tabs.includes(name);

/** The current route, for analytics events. */
export function getCurrentRouteLogInfo(state: NavigationState): CurrentRouteLogInfo {
  const routes = getFocusedRoutes(state);
  const currentRoute = getActiveRoute(state);
  return {
    currentRoute,
    currentTab: routes.map(({ name }) => name).find(isTab),
    paramsToLog: loggedRouteParams(currentRoute.params),
  };
}

type Navigation = Pick<NavigationProp<ParamListBase>, "getState" | "getParent">;

/** The same for the caller's own screen. Its tab is the one that contains the screen, even if another tab is open. */
export function getCurrentRouteLogInfoWithParentTab(navigation: Navigation): {
  currentRoute: ActiveRoute;
  parentTab?: Tabs;
} {
  const currentRoute = getActiveRoute(navigation.getState());
  let inner: string | undefined;
  for (let level: Navigation | undefined = navigation; level; level = level.getParent()) {
    const state = level.getState();
    const holder = state.routes.find(
      ({ state: nested }) => nested?.key !== undefined && nested.key === inner,
    );
    const name = holder?.name ?? state.routes[state.index]?.name;
    if (name !== undefined && isTab(name)) return { currentRoute, parentTab: name };
    inner = state.key;
  }
  return { currentRoute };
}
