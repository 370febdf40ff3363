/*
 * Checks that scrolling a page fades in the small title of the header above it, and that this
 * doesn't draw the screen again. Each case mounts a Page in a real stack navigator with its own
 * header options, then sends scroll events and reads the title's opacity from the DOM. The clock
 * is faked so that the events count as far enough apart.
 */
import { configureStore } from "@reduxjs/toolkit";
import { NavigationContainer } from "@react-navigation/native";
import { createStackNavigator, type StackHeaderProps } from "@react-navigation/stack";
import { act, fireEvent, render, screen } from "@testing-library/react";
import { Text } from "react-native";
import { Provider } from "react-redux";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { rootReducer } from "#/core/sections";
import { GenericHeaderSetting } from "#/design/headers/GenericHeaderSetting";
import type { StackHeaderOptions } from "#/design/headers/StackHeaderOptions";
import { Page } from "./Page";

// Scroll events that follow each other too fast are held back.
beforeEach(() => vi.useFakeTimers({ toFake: ["Date"] }));
afterEach(() => {
  vi.useRealTimers();
});

const Stack = createStackNavigator();
const header = ({ options, route }: StackHeaderProps) => (
  <GenericHeaderSetting options={options as StackHeaderOptions} route={route} />
);

async function open(options: StackHeaderOptions) {
  // Counted in the component's body, so the number rises whenever React calls Screen again.
  let drawings = 0;
  function Screen() {
    drawings++;
    return (
      <Page testID="page" title="Large">
        <Text>Content</Text>
      </Page>
    );
  }
  // The case's options come last and so win over the defaults.
  const all = { header, headerMode: "screen", headerTitle: "Small", ...options } as object;
  await act(async () => {
    render(
      <Provider store={configureStore({ reducer: rootReducer })}>
        <NavigationContainer>
          <Stack.Navigator>
            <Stack.Screen name="Screen" component={Screen} options={all} />
          </Stack.Navigator>
        </NavigationContainer>
      </Provider>,
    );
  });
  const page = screen.getByTestId("page");
  return {
    getDrawings: () => drawings,
    scrollTo(scrollTop: number) {
      // Only Date is faked, so the clock stands still unless it is moved. 100 ms is well over the
      // page's throttle of 16 ms.
      vi.setSystemTime(Date.now() + 100);
      fireEvent.scroll(page, { target: { scrollTop } });
      return Number(getComputedStyle(screen.getByText("Small").parentElement as Element).opacity);
    },
  };
}

// By default the title fades between 15 and 30: at 21 that is (21 - 15) / (30 - 15) = 0.4. With
// the end at 80, 60 gives 0.5. A start of 30 leaves no room to fade, so the title jumps to 1 at
// 31.
it.each<[StackHeaderOptions, Record<number, number>]>([
  [{}, { 0: 0, 15: 0, 21: 0.4, 30: 1, 500: 1 }],
  [{ scrollOffsetForFullTitleOpacity: 80 }, { 40: 0, 60: 0.5, 80: 1 }],
  [{ scrollOffsetForTitleFadeinStart: 30 }, { 30: 0, 31: 1 }],
  [{ alwaysShowTitle: true }, { 0: 1, 100: 1 }],
])("fades the header's title in with %o", async (options, steps) => {
  const { scrollTo, getDrawings } = await open(options);
  const before = getDrawings();
  // The keys arrive as strings in ascending order. The offset is compared along with the opacity
  // so that a failure names its step.
  for (const [offset, opacity] of Object.entries(steps))
    expect([offset, scrollTo(Number(offset))]).toEqual([offset, opacity]);
  // Scrolling back to the top must hide the title again, unless it is meant to stay.
  expect(scrollTo(0)).toBe(options.alwaysShowTitle ? 1 : 0);
  expect(getDrawings()).toBe(before);
});
