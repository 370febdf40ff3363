/*
 * Runs one long scenario in a real navigator tree and compares the open screens, written as text,
 * after pushes and returns. The tree has a root stack with the tabs at its bottom, and a further
 * stack inside each tab. The steps share one navigation state, so each expectation rests on what
 * the steps before it have left open, and their order matters.
 */
import { createBottomTabNavigator } from "@react-navigation/bottom-tabs";
import {
  createNavigationContainerRef,
  NavigationContainer,
  type NavigationState,
  type PartialState,
} from "@react-navigation/native";
import { createStackNavigator } from "@react-navigation/stack";
import { act, render } from "@testing-library/react";
import { expect, it } from "vitest";
import { createAppStore } from "#/core/createAppStore";
import { openInTab } from "#/routes/openInTab";
import type { RouteParams } from "#/routes/params";
import { GlobalRoutes, Routes, Tabs } from "#/routes/routes";
import { getIdReader } from "#/routes/screenIds";
import { publishStore } from "#/state/storeHandle";
import { pushDedupedLiveTranslateRoute, resetToDoneRouteIndex } from "./cycleRoutes";

const Root = createStackNavigator();
const Tab = createBottomTabNavigator();
const Inner = createStackNavigator();
const Nothing = () => null;
const { LiveTranslateInput: Input, LiveTranslateOutput: Output } = GlobalRoutes;

/**
 * Called outside of any render, since a new component type on each render would mount the inner
 * stack afresh and lose its state.
 */
const stackOf = (...names: string[]) =>
  function Screens() {
    return (
      <Inner.Navigator screenOptions={{ animation: "none" }}>
        {names.map((name) => (
          <Inner.Screen key={name} name={name} component={Nothing} getId={getIdReader(name)} />
        ))}
      </Inner.Navigator>
    );
  };
const Library = stackOf("Dashboard", "PlaylistExternal");
const LiveTranslate = stackOf("LiveTranslate", "LiveTranslateHandsFreeOutput");

const TabsOfApp = () => (
  <Tab.Navigator backBehavior="history">
    <Tab.Screen name={Tabs.TabHome} component={Library} />
    <Tab.Screen name={Tabs.LiveTranslate} component={LiveTranslate} />
  </Tab.Navigator>
);

/** Lists the open screens, the topmost last: "GlobalTabs > TabHome > Dashboard". */
function describeState(state: NavigationState | PartialState<NavigationState>): string {
  // A partial state may come without an index; its last route then counts as the shown one.
  const shown = state.routes[state.index ?? state.routes.length - 1];
  // The routes of a tab navigator include tabs that are hidden, so only the shown one is listed.
  // In a stack the screens beneath count too.
  const named = state.type === "tab" && shown ? [shown] : state.routes;
  const names = named.map(({ name, params }) => {
    const { cycleId, playlistId } = (params ?? {}) as Record<string, number | undefined>;
    return [name, cycleId ?? playlistId].filter((part) => part !== undefined).join(" ");
  });
  // Goes down into the shown route only. While an exchange screen lies on top, the text therefore
  // says nothing of what is open inside the tabs.
  return names.join(", ") + (shown?.state ? ` > ${describeState(shown.state)}` : "");
}

it("keeps the newest screens of an exchange, and leads back to where it began", async () => {
  // Each push reads the right to live translation from the published store, so the store must be
  // there first.
  publishStore(createAppStore().store);
  const navigation = createNavigationContainerRef<RouteParams>();
  await act(async () =>
    render(
      <NavigationContainer ref={navigation}>
        <Root.Navigator screenOptions={{ animation: "none" }}>
          <Root.Screen name="GlobalTabs" component={TabsOfApp} />
          <Root.Screen name={Input} component={Nothing} />
          <Root.Screen name={Output} component={Nothing} />
          <Root.Screen name="Settings" component={Nothing} />
        </Root.Navigator>
      </NavigationContainer>,
    ),
  );
  const open = () => describeState(navigation.getRootState() ?? { routes: [] });
  const run = (what: () => void) => act(async () => what());

  await run(() => openInTab(navigation, Tabs.TabHome, "PlaylistExternal", { playlistId: 5 }));
  await run(() => pushDedupedLiveTranslateRoute(navigation, Input, { cycleId: 1 }));
  await run(() => pushDedupedLiveTranslateRoute(navigation, Output, { cycleId: 2 }));
  // Before this step the stack holds Input 1 and Output 2. Input 3 takes the place of Input 1 but
  // goes on top, and Output 4 then does the same to Output 2.
  await run(() => pushDedupedLiveTranslateRoute(navigation, Input, { cycleId: 3 }));
  await run(() => pushDedupedLiveTranslateRoute(navigation, Output, { cycleId: 4 }));
  expect(open()).toBe("GlobalTabs, GlobalLiveTranslateInput 3, GlobalLiveTranslateOutput 4");
  // Pruning drops Output 4 along with the replaced Input 3, so cycle 5 lies directly on the tabs.
  await run(() =>
    pushDedupedLiveTranslateRoute(navigation, Input, { cycleId: 5 }, { pruneRouteNames: [Output] }),
  );
  expect(open()).toBe("GlobalTabs, GlobalLiveTranslateInput 5");

  const phrase = {
    doneRoute: Routes.PlaylistExternal,
    doneRouteParams: { playlistId: 5 },
    doneTab: Tabs.TabHome,
  };
  // With a tab given, the return goes through the tabs. The playlist opened at the start is shown
  // again, not pushed a second time.
  await run(() => resetToDoneRouteIndex(navigation, phrase));
  expect(open()).toBe("GlobalTabs > TabHome > Dashboard, PlaylistExternal 5");

  await run(() => pushDedupedLiveTranslateRoute(navigation, Output, { cycleId: 6 }));
  await run(() => resetToDoneRouteIndex(navigation, {}));
  expect(open()).toBe("GlobalTabs > TabLiveTranslate > LiveTranslate");

  // Settings lies on the root stack and in no tab, so its return names no `doneTab` and must leave
  // it above the tabs.
  await run(() => navigation.navigate("Settings"));
  await run(() => pushDedupedLiveTranslateRoute(navigation, Output, { cycleId: 7 }));
  await run(() => resetToDoneRouteIndex(navigation, { doneRoute: Routes.Settings }));
  expect(open()).toBe("GlobalTabs, Settings");
});
