/*
 * Checks the ways into a tab and back on real navigators whose screens are empty: a root stack
 * holds the tabs, and each tab holds a stack of its own. Each test draws a new app, passes the
 * container's ref to the tested functions through `do`, and compares the text that `open` makes of
 * the navigation state. So the tests see which screens lie beneath the shown one, not what is
 * drawn.
 */
import { createBottomTabNavigator } from "@react-navigation/bottom-tabs";
import {
  createNavigationContainerRef,
  NavigationContainer,
  StackActions,
  type NavigationState,
  type PartialState,
} from "@react-navigation/native";
import { createStackNavigator } from "@react-navigation/stack";
import { act, render } from "@testing-library/react";
import { describe, expect, it } from "vitest";
import { openInTab, returnTo, showTabs } from "./openInTab";
import type { RouteParams } from "./params";
import { Routes, Tabs } from "./routes";
import { getIdReader } from "./screenIds";

const Root = createStackNavigator();
const Tab = createBottomTabNavigator();
const Inner = createStackNavigator();
const Nothing = () => null;

/**
 * Makes a component that shows a stack of these screens, the first name being its initial one.
 * Call it outside of rendering: a new component on each render would mount the stack anew and lose
 * its open screens.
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
const Library = stackOf("Dashboard", "PlaylistExternal", "Feedback");
const LiveTranslate = stackOf("LiveTranslate", "LiveTranslateOutput");

/**
 * Live translation comes first, so the app starts there, and opening a playlist has to change the
 * tab as well.
 */
const TabsOfApp = () => (
  <Tab.Navigator backBehavior="history">
    <Tab.Screen name={Tabs.LiveTranslate} component={LiveTranslate} />
    <Tab.Screen name={Tabs.TabHome} component={Library} />
  </Tab.Navigator>
);

/** The open screens, the topmost last, such as "GlobalTabs > TabHome > Dashboard, PlaylistExternal 5". */
function describeState(state: NavigationState | PartialState<NavigationState>): string {
  // A tab navigator keeps a route for every tab, open or not, so only the selected one is named. A
  // stack names all its routes, as each of them is open.
  const isTab = state.type === "tab";
  const shown = state.routes[state.index ?? state.routes.length - 1];
  const names = (isTab && shown ? [shown] : state.routes).map(({ name, params }) => {
    const { playlistId } = (params ?? {}) as { playlistId?: number };
    return playlistId === undefined ? name : `${name} ${playlistId}`;
  });
  // Descends only into the shown route. With Settings on top the text is "GlobalTabs, Settings"
  // and tells nothing about the tabs beneath.
  return names.join(", ") + (shown?.state ? ` > ${describeState(shown.state)}` : "");
}

/**
 * Starting with another screen than the tabs imitates one opened by its address: the root stack
 * then has no tabs route.
 */
async function drawApp(firstScreen = "GlobalTabs") {
  const navigation = createNavigationContainerRef<RouteParams>();
  await act(async () =>
    render(
      <NavigationContainer ref={navigation}>
        <Root.Navigator initialRouteName={firstScreen} screenOptions={{ animation: "none" }}>
          <Root.Screen name="GlobalTabs" component={TabsOfApp} />
          <Root.Screen name="Settings" component={Nothing} />
          <Root.Screen name="Profile" component={Nothing} />
        </Root.Navigator>
      </NavigationContainer>,
    ),
  );
  return {
    navigation,
    open: () => describeState(navigation.getRootState() ?? { routes: [] }),
    // `act` lets React apply the change, so that `open` reads the state after it.
    do: (what: (to: typeof navigation) => void) => act(async () => what(navigation)),
  };
}

describe("opening a screen in a tab", () => {
  it("puts the tab's first screen beneath it, and returns to a screen that is already open", async () => {
    const app = await drawApp();
    await app.do((to) => to.navigate("Settings"));
    // Settings lies over the tabs and must be gone afterwards. The library's stack hasn't been
    // shown yet, so it is `initial: false` that puts Dashboard beneath the playlist.
    await app.do((to) => openInTab(to, Tabs.TabHome, Routes.PlaylistExternal, { playlistId: 5 }));
    expect(app.open()).toBe("GlobalTabs > TabHome > Dashboard, PlaylistExternal 5");

    await app.do((to) => openInTab(to, Tabs.TabHome, Routes.PlaylistExternal, { playlistId: 6 }));
    // Playlist 5 must not be there twice, and 6 must not stay open.
    await app.do((to) => openInTab(to, Tabs.TabHome, Routes.PlaylistExternal, { playlistId: 5 }));
    expect(app.open()).toBe("GlobalTabs > TabHome > Dashboard, PlaylistExternal 5");

    await app.do((to) => openInTab(to, Tabs.LiveTranslate, Routes.LiveTranslate));
    expect(app.open()).toBe("GlobalTabs > TabLiveTranslate > LiveTranslate");
    // Dashboard already lies at the bottom of this tab, so the playlist above it is closed instead
    // of a second Dashboard being added.
    await app.do((to) => openInTab(to, Tabs.TabHome, Routes.Dashboard));
    expect(app.open()).toBe("GlobalTabs > TabHome > Dashboard");
  });

  it("opens the tabs if a screen was opened alone by its address", async () => {
    // `showTabs` finds no tabs here and resets the root stack, so Settings isn't left beneath
    // them.
    const app = await drawApp("Settings");
    await app.do((to) => openInTab(to, Tabs.TabHome, Routes.PlaylistExternal, { playlistId: 5 }));
    expect(app.open()).toBe("GlobalTabs > TabHome > Dashboard, PlaylistExternal 5");
  });
});

describe("going back", () => {
  it("leaves the tabs as they were", async () => {
    const app = await drawApp();
    await app.do((to) => openInTab(to, Tabs.TabHome, Routes.PlaylistExternal, { playlistId: 5 }));
    await app.do((to) => to.navigate("Settings"));
    // Two screens now cover the tabs, and one call has to close both while the playlist stays open
    // in its tab.
    await app.do((to) => to.dispatch(StackActions.push("Profile")));
    await app.do((to) => showTabs(to));
    expect(app.open()).toBe("GlobalTabs > TabHome > Dashboard, PlaylistExternal 5");
  });

  it("returns to a screen beneath this one, or replaces this one with it", async () => {
    const app = await drawApp();
    await app.do((to) => openInTab(to, Tabs.TabHome, Routes.PlaylistExternal, { playlistId: 5 }));
    // The ref passes actions to the focused navigator, so Feedback lands in the tab's stack, above
    // the playlist that `returnTo` then looks for.
    await app.do((to) => to.dispatch(StackActions.push("Feedback")));
    await app.do((to) => returnTo(to, Routes.PlaylistExternal, { playlistId: 5 }));
    expect(app.open()).toBe("GlobalTabs > TabHome > Dashboard, PlaylistExternal 5");

    await app.do((to) => to.navigate("Settings"));
    // The root stack holds the tabs and Settings but no Profile, so Profile takes the place of
    // Settings.
    await app.do((to) => returnTo(to, Routes.Profile));
    expect(app.open()).toBe("GlobalTabs, Profile");
  });
});
