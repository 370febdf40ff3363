/*
 * Presses a `CallToActionButton` and counts the calls that reach `onPress`, to cover the guard
 * against repeated presses as well as the disabled and loading states.
 */
import { configureStore } from "@reduxjs/toolkit";
import { act, fireEvent, render, screen } from "@testing-library/react";
import { Provider } from "react-redux";
import { expect, test, vi } from "vitest";
import { rootReducer } from "#/core/sections";
import { CallToActionButton, type CallToActionButtonProps } from "./CallToActionButton";

/**
 * The button is found by its accessible name, which comes from `aria-label` and so is there even
 * while a spinner replaces the text.
 */
function draw(props: CallToActionButtonProps) {
  render(
    <Provider store={configureStore({ reducer: rootReducer })}>
      <CallToActionButton text="Register" {...props} />
    </Provider>,
  );
  return screen.getByRole("button", { name: "Register" });
}

test("a hasty second press doesn't send the same request twice", async () => {
  // Replaced by the promise's resolver on the first press, so the test decides when the request
  // ends.
  let finish = () => {};
  const onPress = vi.fn(() => new Promise<void>((resolve) => (finish = resolve)));
  const button = draw({ onPress });
  fireEvent.click(button);
  fireEvent.click(button);
  expect(onPress).toHaveBeenCalledTimes(1);

  // The awaited `act` lets the button notice that the promise has settled before the next press.
  await act(async () => finish());
  fireEvent.click(button);
  expect(onPress).toHaveBeenCalledTimes(2);
});

test("a press that fails leaves the button usable", async () => {
  const onPress = vi.fn(() => Promise.reject(new Error("offline")));
  const button = draw({ onPress });
  await act(async () => void fireEvent.click(button));
  fireEvent.click(button);
  expect(onPress).toHaveBeenCalledTimes(2);
});

test.each([{ disabled: true }, { loading: true }])("takes no press while %o", (state) => {
  const onPress = vi.fn();
  const button = draw({ onPress, ...state });
  fireEvent.click(button);
  expect(onPress).not.toHaveBeenCalled();
  expect(button.getAttribute("aria-disabled")).toBe("true");
});
