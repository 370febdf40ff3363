import { expect, test } from "vitest";
import { getSearchSurveyFunctions, type SearchSurveySettings } from "./searchSurveyRule";

const now = new Date("2026-05-04T10:00:00.000Z");
const later = (days: number) => new Date(now.getTime() + days * 86_400_000).toISOString();
const { showSurvey, withIncreasedSeenCount, withSurveySkip, withSurveySubmission } =
  getSearchSurveyFunctions();
const untouched: SearchSurveySettings = { searchCountsSeen: [] };
const ten = [1, 2, 3, 4, 5, 6, 7, 8, 9, 10];

test.each<[string | undefined, boolean]>([
  [undefined, true],
  [later(-1), true],
  [now.toISOString(), false],
  [later(1), false],
])("resting until %s, it may ask: %s", (nextThresholdDate, isOffered) => {
  expect(showSurvey({ ...untouched, nextThresholdDate }, now)).toBe(isOffered);
});

test.each<[string, SearchSurveySettings, object]>([
  ["first seen", untouched, { searchCountsSeen: [11] }],
  ["seen again in one search", { searchCountsSeen: [3, 11] }, { searchCountsSeen: [3, 11] }],
  [
    "resting",
    { searchCountsSeen: [3], nextThresholdDate: later(1) },
    { searchCountsSeen: [3], nextThresholdDate: later(1) },
  ],
  [
    "its rest just over",
    { searchCountsSeen: [3], nextThresholdDate: now.toISOString() },
    { searchCountsSeen: [3, 11] },
  ],
  [
    "overlooked ten times",
    { searchCountsSeen: ten, nextThresholdDate: later(-1), lastSubmittedSearchCount: 1 },
    { searchCountsSeen: [], nextThresholdDate: later(2), lastSubmittedSearchCount: undefined },
  ],
])("%s", (_case, settings, expected) => {
  expect(withIncreasedSeenCount(11, now, settings)).toMatchObject(expected);
});

test("pauses for four days after an answer, and thanks only for a submitted one", () => {
  const rest = { nextThresholdDate: later(4), searchCountsSeen: [] };
  expect(withSurveySubmission(now, 7)).toEqual({ ...rest, lastSubmittedSearchCount: 7 });
  expect(withSurveySkip(now)).toEqual({ ...rest, lastSubmittedSearchCount: undefined });
});
