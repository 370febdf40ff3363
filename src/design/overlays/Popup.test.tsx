/*
 * Runs the popup against a real store with fake timers, pressing buttons and keys and moving the
 * clock by hand. `open` puts a popup into the store and renders it, and `calls` records which
 * callbacks ran, in order. The tests pin down when presses count, which ways of closing call back,
 * and how one popup replaces another.
 */
import { configureStore } from "@reduxjs/toolkit";
import { act, fireEvent, render, screen } from "@testing-library/react";
import { Text } from "react-native";
import { Provider } from "react-redux";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { rootReducer } from "#/core/sections";
import { Popup } from "./Popup";
import { closePopup, openPopup, type PopupOptions } from "./popupSection";

beforeEach(() => vi.useFakeTimers());
afterEach(() => {
  vi.useRealTimers();
});

/**
 * Wrapped in `act` so that state set by the timers is rendered before the next check.
 */
const pass = (ms: number) => act(() => vi.advanceTimersByTime(ms));

/**
 * Options given by a test replace the defaults below, including the recording callbacks. With
 * `fadedIn` false the popup is left in its very first moment.
 */
function open(options: PopupOptions = {}, { fadedIn = true } = {}) {
  const calls: string[] = [];
  const store = configureStore({
    reducer: rootReducer,
    // The popup's state holds elements and functions, which the serializability check would
    // complain about.
    middleware: (getDefault) => getDefault({ serializableCheck: false, immutableCheck: false }),
  });
  const popup: PopupOptions = {
    content: <Text>Sure?</Text>,
    closeButton: true,
    acceptButton: true,
    onAccept: () => calls.push("accept"),
    onCancel: () => calls.push("cancel"),
    onClose: () => calls.push("close"),
    ...options,
  };
  store.dispatch(openPopup(popup));
  render(
    <Provider store={store}>
      <Popup />
    </Provider>,
  );
  if (fadedIn) pass(250);
  return { calls, store };
}

it("accepts at once and reports the close after the fade", () => {
  const { calls } = open();
  fireEvent.click(screen.getByRole("button", { name: "OK" }));
  expect(calls).toEqual(["accept"]);
  pass(150);
  expect(calls).toEqual(["accept", "close"]);
  // The reported close empties the store, and only then does `Popup` start its own timer for
  // removing the content. Hence a second wait.
  pass(150);
  expect(screen.queryByText("Sure?")).toBeNull();
});

it("ignores the second half of the double press that opened it", () => {
  const { calls } = open({}, { fadedIn: false });
  fireEvent.click(screen.getByRole("button", { name: "OK" }));
  pass(400);
  expect(calls).toEqual([]);
  expect(screen.getByText("Sure?")).toBeTruthy();
});

it("takes no further presses once it is closing", () => {
  const { calls } = open();
  // Looked up before the first press, so that the same elements can be pressed during the fade.
  const [cancel, accept] = ["Cancel", "OK"].map((name) => screen.getByRole("button", { name }));
  fireEvent.click(cancel!);
  fireEvent.click(accept!);
  fireEvent.click(cancel!);
  fireEvent.keyDown(window, { key: "Escape" });
  pass(400);
  expect(calls).toEqual(["cancel", "close"]);
});

it("takes none while other code closes it either", () => {
  const { calls, store } = open();
  const accept = screen.getByRole("button", { name: "OK" });
  act(() => void store.dispatch(closePopup()));
  fireEvent.click(accept);
  pass(400);
  expect(calls).toEqual([]);
});

it("closes by the back key without calling anyone, and leaves the key alone afterwards", () => {
  const { calls } = open();
  // `fireEvent` returns false when a listener has prevented the default, so false means that the
  // popup used the key, and true further down that nobody did.
  expect(fireEvent.keyDown(window, { key: "Escape" })).toBe(false);
  pass(400);
  expect(calls).toEqual([]);
  expect(screen.queryByText("Sure?")).toBeNull();
  expect(fireEvent.keyDown(window, { key: "Escape" })).toBe(true);
});

it("gives its place at once to the next one, also while it closes", () => {
  const { store, calls } = open({
    // Replaces the recording `onAccept`. It may use `store` because it runs only at the press,
    // after `open` has returned.
    onAccept: () => store.dispatch(openPopup({ content: <Text>Thank you</Text> })),
  });
  fireEvent.click(screen.getByRole("button", { name: "OK" }));
  expect(screen.queryByText("Sure?")).toBeNull();
  pass(400);
  expect(screen.getByText("Thank you")).toBeTruthy();
  expect(screen.queryByRole("button")).toBeNull();
  act(() => void store.dispatch(openPopup({ content: <Text>One more thing</Text> })));
  expect(screen.queryByText("Thank you")).toBeNull();
  expect(screen.getByText("One more thing")).toBeTruthy();
  // The default `onClose` was still set on the first popup, so this shows that a replaced popup
  // doesn't report a close.
  expect(calls).toEqual([]);
});
