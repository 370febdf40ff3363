import { fireEvent, render, screen } from "@testing-library/react";
import { Provider } from "react-redux";
import { expect, it, vi } from "vitest";
import { createAppStore } from "#/core/createAppStore";
import { setIsAllowedToUseLiveTranslate } from "#/live_translate/liveTranslateSection";
import { HandsFreeAutoplayButton } from "./HandsFreeAutoplayButton";

it.each([
  ["asks for the opposite of what is on", true, false, [[false]]],
  ["waits for the answer to the last change", true, true, []],
  ["is disabled without the right to live translation", false, false, []],
])("%s", (_, isAllowed, isUpdatePending, asked) => {
  const { store } = createAppStore();
  store.dispatch(setIsAllowedToUseLiveTranslate(isAllowed));
  const onToggle = vi.fn();
  render(
    <Provider store={store}>
      <HandsFreeAutoplayButton
        accessibilityLabel="Play automatically"
        autoplayEnabled
        {...{ isUpdatePending, onToggle }}
      />
    </Provider>,
  );
  fireEvent.click(screen.getByRole("switch", { name: "Play automatically", checked: true }));
  expect(onToggle.mock.calls).toEqual(asked);
});
