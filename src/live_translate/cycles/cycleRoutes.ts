import { CommonActions, type NavigationProp, type ParamListBase } from "@react-navigation/native";
import { isWebBuild } from "#/platform/target";
import { getRoot, returnTo, showTabs } from "#/routes/openInTab";
import type { DoneTarget, LiveTranslateRouteParams, RouteParams } from "#/routes/params";
import { GlobalRoutes, Routes, Tabs } from "#/routes/routes";
import { getStore } from "#/state/storeHandle";
import { selectLacksLiveTranslate } from "../liveTranslateSection";

type Navigation = Pick<NavigationProp<ParamListBase>, "getParent" | "getState" | "dispatch">;
export type CycleRoute =
  | typeof GlobalRoutes.LiveTranslateInput
  | typeof GlobalRoutes.LiveTranslateOutput;

/**
 * Opens the next screen of an exchange on the root stack. Only the newest screen of each kind is kept, and none of
 * those in `pruneRouteNames`. A user without the right to live translation gets the form for a demonstration instead.
 */
export function pushDedupedLiveTranslateRoute(
  navigation: Navigation,
  name: CycleRoute,
  params: LiveTranslateRouteParams,
  { pruneRouteNames = [] }: { pruneRouteNames?: CycleRoute[] } = {},
): void {
  if (selectLacksLiveTranslate(getStore().getState())) {
    // Otherwise the backend would refuse the translation after the user has spoken.
    getRoot(navigation).dispatch(CommonActions.navigate(Routes.LiveTranslateDemoRequest));
    return;
  }
  const dropped: string[] = [name, ...pruneRouteNames];
  const root = getRoot(navigation);
  const state = root.getState();
  const kept = state.routes.filter((route) => !dropped.includes(route.name));
  const show = (routes: { name: string; params?: object }[]) =>
    root.dispatch({
      ...CommonActions.reset({ ...root.getState(), index: routes.length - 1, routes }),
      target: state.key,
    });
  const open = () => show([...kept, { name, params }]);
  const staysBeneath = kept.at(-1) === state.routes[state.index];
  if (isWebBuild && staysBeneath && kept.length < state.routes.length) {
    // The browser's history follows one step at a time. In a single step its back button would skip this screen.
    show(kept);
    setTimeout(open);
  } else open();
}

/** Ends an exchange and returns to the screen where it began, or else to the live-translate tab. */
export function resetToDoneRouteIndex(
  navigation: Navigation,
  { doneRoute, doneRouteParams, doneTab }: DoneTarget,
): void {
  if (doneRoute && !doneTab) {
    returnTo(
      getRoot(navigation),
      doneRoute as typeof Routes.Settings,
      doneRouteParams as undefined,
    );
    return;
  }
  showTabs(navigation, {
    screen: doneRoute ? doneTab : Tabs.LiveTranslate,
    params: {
      screen: doneRoute ?? Routes.LiveTranslate,
      params: doneRouteParams,
      initial: false,
      pop: true,
    },
  } as RouteParams["GlobalTabs"]);
}
