import type { NavigationState, PartialState, Route } from "@react-navigation/native";

type AnyState = NavigationState | PartialState<NavigationState>;
export type ActiveRoute = Pick<Route<string>, "name" | "params"> & { key?: string };

/** The routes that have the focus, from the outermost navigator to the screen itself. */
export function getFocusedRoutes(state: AnyState): ActiveRoute[] {
  const route = state.routes[state.index ?? state.routes.length - 1];
  if (!route) return [];
  return route.state ? [route, ...getFocusedRoutes(route.state)] : [route];
}

/** The screen that has the focus. */
export const getActiveRoute = (state: AnyState): ActiveRoute =>
  getFocusedRoutes(state).at(-1) ?? { name: "", params: undefined };
