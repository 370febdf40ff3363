import { createNavigationContainerRef, NavigationContainer } from "@react-navigation/native";
import { createStackNavigator } from "@react-navigation/stack";
import { act, fireEvent, render, screen } from "@testing-library/react";
import { Provider } from "react-redux";
import { expect, it } from "vitest";
import { createAppStore } from "#/core/createAppStore";
import {
  setContentHighlights,
  updateSeenContentHighlights,
} from "#/discovery/contentHighlightSection";
import type { RouteParams } from "#/routes/params";
import { setUserLocale } from "#/state/settingsSection";
import { publishStore } from "#/state/storeHandle";
import { setAppTexts } from "#/texts/appTextsSection";
import { DashboardHeader } from "./DashboardHeader";

const Stack = createStackNavigator();
const Library = () => <DashboardHeader showWhatsNewIndicator />;
const Nothing = () => null;

it("opens the new content, and is marked until all of it was seen", async () => {
  const { store } = createAppStore();
  publishStore(store);
  const title = { name: "contentHighlight_newContentTitle", text: "What's new" };
  store.dispatch(setUserLocale({ newCulture: "en-US" }));
  store.dispatch(setAppTexts({ culture: "en-US", appTexts: [title] }));
  const navigation = createNavigationContainerRef<RouteParams>();
  render(
    <Provider store={store}>
      <NavigationContainer ref={navigation}>
        <Stack.Navigator screenOptions={{ headerShown: false }}>
          <Stack.Screen name="Library" component={Library} />
          <Stack.Screen name="GlobalTabs" component={Nothing} />
        </Stack.Navigator>
      </NavigationContainer>
    </Provider>,
  );
  const bell = () => screen.queryByRole("button", { name: "What's new" });
  expect(bell()).toBeNull();

  const highlight = {
    id: 5,
    publishDate: "2026-12-30",
    contentType: "Language" as const,
    language: { id: 3, name: "Dari" },
  };
  act(
    () =>
      void store.dispatch(setContentHighlights({ contentHighlights: [highlight], startDate: "" })),
  );
  const isMarked = () => !!bell()?.innerHTML.includes("<circle");
  expect(isMarked()).toBe(true);
  act(() => void store.dispatch(updateSeenContentHighlights({ 5: "2026-12-31" })));
  expect(isMarked()).toBe(false);

  fireEvent.click(bell() as HTMLElement);
  expect(navigation.getCurrentRoute()).toMatchObject({
    name: "GlobalTabs",
    params: { screen: "TabSearch", params: { screen: "WhatsNew" } },
  });
});
