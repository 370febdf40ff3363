// @vitest-environment jsdom
import { expect, it } from "vitest";
import { setShowLoadingOverlay } from "#/state/uiSection";
import { createContentStore } from "#/testing/contentStore";
import { holdRequests } from "#/testing/heldRequests";
import { changeTargetLanguage } from "#/texts/localeSwitches";
import { waitOn, whileLoading } from "./whileLoading";

it("ends only its own wait, and can be waited for again", async () => {
  const backend = holdRequests();
  const { store, state, stop } = createContentStore();
  const isCovered = () => state().ui.showLoadingOverlay;
  let end = () => {};
  const saving = whileLoading(() => new Promise<void>((resolve) => (end = resolve)));
  // Stands for a user who closes the cover while the work is still running. `waitOn` then has to
  // bring it back.
  store.dispatch(setShowLoadingOverlay(false));
  waitOn();
  expect(isCovered()).toBe(true);
  store.dispatch(setShowLoadingOverlay(false));

  const outcomes: boolean[] = [];
  // Starts before the first work ends, so that two waits overlap.
  const switching = changeTargetLanguage("sv-SE", (isInEffect) => outcomes.push(isInEffect));
  end();
  await saving;
  // The saving is over, but the language change still holds the cover.
  expect(isCovered()).toBe(true);
  // Only once both requests of the language change are answered can it finish and uncover the
  // screen.
  for (const part of ["cultureCode=sv-SE", "AppText/sv-SE"])
    await backend.answer(part, { body: [] });
  await switching;
  expect([outcomes, isCovered()]).toEqual([[true], false]);
  stop();
});
