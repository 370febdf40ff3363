/*
 * Checks which callbacks a `BottomSheet` calls, in which order and how often, for the different
 * ways to close it. `open` renders a sheet and returns a list that its callbacks write to,
 * together with the owner's handle. The tests then press, use the key or call the handle, and
 * compare the list.
 */
import { configureStore } from "@reduxjs/toolkit";
import { cleanup, fireEvent, render, screen } from "@testing-library/react";
import { createRef } from "react";
import { Text } from "react-native";
import { GestureHandlerRootView } from "react-native-gesture-handler";
import { Provider } from "react-redux";
import { SafeAreaProvider } from "react-native-safe-area-context";
import { expect, it } from "vitest";
import { rootReducer } from "#/core/sections";
import { BottomSheet, type BottomSheetProps } from "./BottomSheet";
import type { SheetHandle } from "./SheetHandle";

/**
 * The options come after the recording callbacks, so a test that passes its own `onClose` or
 * `onCancel` replaces them and `calls` stays without those entries.
 */
function open(options: Partial<BottomSheetProps> = {}) {
  const calls: string[] = [];
  const handle = createRef<SheetHandle>();
  // Given as initial metrics, since the provider would otherwise wait for a measurement before it
  // shows its children.
  const frame = { x: 0, y: 0, width: 390, height: 780 };
  const insets = { top: 0, right: 0, bottom: 0, left: 0 };
  render(
    <Provider store={configureStore({ reducer: rootReducer })}>
      <SafeAreaProvider initialMetrics={{ frame, insets }}>
        <GestureHandlerRootView>
          <BottomSheet
            bottomSheetRef={handle}
            onCancel={() => calls.push("cancel")}
            onClose={() => calls.push("close")}
            {...options}
          >
            <Text>Content</Text>
          </BottomSheet>
        </GestureHandlerRootView>
      </SafeAreaProvider>
    </Provider>,
  );
  return { calls, handle };
}

const pressBeside = () => fireEvent.click(screen.getByRole("button", { name: "Close" }));
/**
 * Returns false if a listener prevented the key's default action, otherwise true.
 */
const pressBack = () => fireEvent.keyDown(window, { key: "Escape" });

it("tells a cancel before the close, and each of them once", () => {
  const { calls, handle } = open();
  pressBeside();
  // The sheet is still mounted, because no owner here takes it away. A second press must add
  // nothing.
  pressBeside();
  handle.current?.close();
  expect(calls).toEqual(["cancel", "close"]);
});

it("tells only the close when the back key or its owner closes it", () => {
  const byKey = open();
  pressBack();
  // Takes the first sheet off the page, so that the second is there alone.
  cleanup();
  const byOwner = open();
  byOwner.handle.current?.close();
  expect([byKey.calls, byOwner.calls]).toEqual([["close"], ["close"]]);
});

it("calls an owner once that passes one function for both", () => {
  const calls: string[] = [];
  const done = () => void calls.push("done");
  open({ onClose: done, onCancel: done });
  pressBeside();
  expect(calls).toEqual(["done"]);
});

it("can only be closed by its owner when it isn't dismissible", () => {
  const { calls, handle } = open({ dismissible: false });
  expect(screen.queryByRole("button", { name: "Close" })).toBeNull();
  // True means that the sheet left the key to others.
  expect(pressBack()).toBe(true);
  expect(calls).toEqual([]);
  handle.current?.close();
  expect(calls).toEqual(["close"]);
});
