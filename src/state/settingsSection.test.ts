// @vitest-environment jsdom
import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { createAppStore } from "#/core/createAppStore";
import type { AppStore } from "#/state/RootState";
import {
  addRecentSearch,
  cycleDictationColorMode,
  searchSurveySeen,
  selectDictationColorMode,
  selectLinguisticLabShowTurnSilenceCountdown,
  selectLinguisticLabTurnSilenceTimeoutMs,
  selectLiveTranslateResponseSpeed,
  selectRecentSearches,
  selectSearchSurveySettings,
  selectTargetLanguage,
  setActiveTargetLocale,
  setLinguisticLabShowTurnSilenceCountdown,
  setLinguisticLabTurnSilenceTimeoutMs,
  setLiveTranslateResponseSpeed,
  setLiveTranslateSourceLanguageCode,
  setSearchCount,
  setUserLocale,
} from "./settingsSection";

let store: AppStore;
beforeEach(() => {
  store = createAppStore().store;
});
afterEach(() => void vi.useRealTimers());

it("keeps the ten latest searches, newest first, each once", () => {
  for (let id = 1; id <= 11; id++) store.dispatch(addRecentSearch({ type: "phrase", id }));
  store.dispatch(addRecentSearch({ type: "contentGroup", id: 5 }));
  store.dispatch(addRecentSearch({ type: "phrase", id: 5 }));
  const searches = selectRecentSearches(store.getState()).map(({ type, id }) => `${type} ${id}`);
  expect(searches).toHaveLength(10);
  expect(searches.slice(0, 3)).toEqual(["phrase 5", "contentGroup 5", "phrase 11"]);
  expect(new Set(searches).size).toBe(10);
});

it("reads stored values that are out of range as their defaults", () => {
  const timeout = (value: unknown) => {
    store.dispatch(setLinguisticLabTurnSilenceTimeoutMs(value as number));
    return selectLinguisticLabTurnSilenceTimeoutMs(store.getState());
  };
  expect([undefined, 150, 200, 10000, 10001, Number.NaN, "300"].map(timeout)).toEqual([
    4000, 4000, 200, 10000, 4000, 4000, 4000,
  ]);
  store.dispatch(setLiveTranslateResponseSpeed("instant" as "faster"));
  expect(selectLiveTranslateResponseSpeed(store.getState())).toBe("moreComplete");
  expect(selectLinguisticLabShowTurnSilenceCountdown(store.getState())).toBe(true);
  store.dispatch(setLinguisticLabShowTurnSilenceCountdown(false));
  expect(selectLinguisticLabShowTurnSilenceCountdown(store.getState())).toBe(false);
});

it("cycles through the dictation colours", () => {
  const next = () => {
    store.dispatch(cycleDictationColorMode());
    return selectDictationColorMode(store.getState());
  };
  expect([next(), next(), next()]).toEqual(["dark", "amber", "light"]);
});

it("follows the app language in live translation, and finds languages in the list of that language", () => {
  store.dispatch(setLiveTranslateSourceLanguageCode("sv-SE"));
  store.dispatch(setUserLocale({ newCulture: "en-US" }));
  expect(store.getState().settings.liveTranslateSourceLanguageCode).toBe("en-US");
  const arabic = { id: 4, languageCode: "ar-SA", name: "Arabic" };
  store.dispatch({
    type: "languages/setLanguages",
    payload: { culture: "en-US", languages: [arabic] },
  });
  store.dispatch(setActiveTargetLocale("ar-SA"));
  expect(selectTargetLanguage(store.getState())).toEqual(arabic);
  expect(store.getState().settings.openEntityLastFetchedAt?.languagesByCulture["en-US"]).toMatch(
    /Z$/,
  );
});

describe("the search survey", () => {
  it("counts each search once, and pauses after ten ignored surveys", () => {
    vi.useFakeTimers({ now: new Date("2026-03-05T09:00:00Z") });
    const seeAt = (count: number) => {
      store.dispatch(setSearchCount(count));
      store.dispatch(searchSurveySeen());
      return selectSearchSurveySettings(store.getState());
    };
    for (let count = 1; count <= 10; count++) seeAt(count);
    expect(seeAt(10)).toMatchObject({
      nextThresholdDate: "2026-03-07T09:00:00.000Z",
      searchCountsSeen: [],
    });
    const resting = selectSearchSurveySettings(store.getState());
    expect(seeAt(11)).toBe(resting);
    vi.setSystemTime(new Date("2026-03-07T09:00:01Z"));
    expect(seeAt(12).searchCountsSeen).toEqual([12]);
    expect(seeAt(12).searchCountsSeen).toEqual([12]);
  });
});
