import { act, renderHook } from "@testing-library/react";
import { Provider } from "react-redux";
import { beforeEach, expect, it } from "vitest";
import { createAppStore } from "#/core/createAppStore";
import { publishStore } from "#/state/storeHandle";
import { setAppTexts } from "#/texts/appTextsSection";
import { useLiveTranslateAutoplayPreference } from "./autoplayPreferences";
import {
  registerHandsFreeAutoplayPreferenceHandler,
  type HandsFreeAutoplayPreferenceHandler,
} from "./handsFreeAutoplayHandler";

let store: ReturnType<typeof createAppStore>["store"];
beforeEach(() => {
  ({ store } = createAppStore());
  publishStore(store);
  const notice = { name: "genericError_withTryAgain", text: "Please try again." };
  store.dispatch(setAppTexts({ culture: "en-US", appTexts: [notice] }));
});

const stored = () => {
  const { autoplayHandsFree, autoplayTakeTurns } = store.getState().settings;
  return [autoplayHandsFree, autoplayTakeTurns];
};
const show = () =>
  renderHook(useLiveTranslateAutoplayPreference, {
    wrapper: ({ children }) => <Provider store={store}>{children}</Provider>,
  }).result;

it("changes both settings at once after the conversation's screen has gone", async () => {
  registerHandsFreeAutoplayPreferenceHandler(async () => false)();
  const preference = show();
  await act(() => preference.current.toggleLiveTranslateAutoplay(false));
  expect([preference.current.autoplayLiveTranslate, ...stored()]).toEqual([false, false, false]);
});

it.each<[string, HandsFreeAutoplayPreferenceHandler, boolean, number]>([
  ["agrees", async () => true, false, 0],
  ["isn't running", async () => null, false, 0],
  ["refuses", async () => false, true, 1],
  ["fails", () => Promise.reject(new Error()), true, 1],
])("asks the conversation on screen first, which %s", async (_case, answer, expected, notices) => {
  let go = () => {};
  const asked = new Promise<void>((resolve) => (go = resolve));
  const unregister = registerHandsFreeAutoplayPreferenceHandler((isOn) =>
    asked.then(() => answer(isOn)),
  );
  const preference = show();
  let done: Promise<void> | undefined;
  act(() => {
    done = preference.current.toggleLiveTranslateAutoplay(false);
  });
  expect(preference.current).toMatchObject({
    autoplayLiveTranslate: false,
    isLiveTranslateAutoplayUpdatePending: true,
  });
  expect(stored()).toEqual([true, true]);
  await act(async () => {
    go();
    await done;
  });
  expect([preference.current.autoplayLiveTranslate, ...stored()]).toEqual([
    expected,
    expected,
    expected,
  ]);
  expect(Object.keys(store.getState().snackbar)).toHaveLength(notices);
  unregister();
});
