/*
 * Tests the steps between scores and displayed lists: ordering what was found, mixing groups among
 * phrases, placing the survey, and separating the user's library from other groups. The helpers
 * build little more than ids and names, and the results are compared by id or by position.
 */
import { describe, expect, test } from "vitest";
import type { PhrasePair } from "#/content/phrasePairs";
import type { ContentGroup, Playlist } from "#/services/records";
import { addSearchSurveyToPhraseList } from "../survey/addSearchSurveyToPhraseList";
import { buildMixedSearchResultItems } from "./buildMixedSearchResultItems";
import { getLibrarySearchMatches } from "./getLibrarySearchMatches";
import { takeFound } from "./takeFound";

const phrases = (count: number) =>
  Array.from({ length: count }, (_, id) => ({ sourceTranslation: { id } })) as PhrasePair[];
const group = (id: number, displayName = `Group ${id}`, type: ContentGroup["type"] = "Area") =>
  ({ id, displayName, type }) as ContentGroup;
const groups = (count: number) => Array.from({ length: count }, (_, id) => group(id));
const playlist = (id: number, name: string, originalContentGroupId?: number): Playlist => ({
  id,
  name,
  labels: [],
  originalContentGroupId,
});

// Both cases use the same scores, 0.2 for id 0 and 0.9 for id 2. The higher one wins for the
// service, the lower one for the device. Id 1 has no score and is left out.
test.each([
  ["intelligent_search", [2, 0]],
  ["device", [0, 2]],
] as const)("the best that %s found comes first", (source, order) => {
  const scores = new Map([
    [0, 0.2],
    [2, 0.9],
  ]);
  const found = takeFound(
    { results: { phrases: scores, contentGroups: scores }, source },
    phrases(3),
    groups(3),
  );
  expect(found.phrases.map(({ sourceTranslation }) => sourceTranslation.id)).toEqual(order);
  expect(found.contentGroups.map(({ id }) => id)).toEqual(order);
});

describe("groups among the phrases found", () => {
  // With 3 phrases the first group goes to index 2, which makes four items. Indexes 6 and 11 are
  // then beyond the end, so the others are appended at 4 and 5. Of nine groups only seven find a
  // slot. In the last case the second "Pain" and the branch are dropped, which leaves two.
  test.each([
    [0, groups(3), [0, 1, 2]],
    [10, groups(3), [2, 6, 11]],
    [40, groups(9), [2, 6, 11, 17, 21, 26, 32]],
    [3, groups(3), [2, 4, 5]],
    [9, [group(1, "Pain"), group(2, "Pain"), group(3, "All", "Branch"), group(4)], [2, 6]],
  ])("%i phrases: case %#", (count, found, places) => {
    const items = buildMixedSearchResultItems(phrases(count), found);
    expect(items.flatMap((item, place) => ("contentGroup" in item ? [place] : []))).toEqual(places);
    expect(items).toHaveLength(count + places.length);
  });
});

// The places are indexes in the list that includes the surveys: 31 phrases and two surveys make 33
// items, the last at 32. With 17 phrases one still follows the survey, so it isn't the last item.
test.each([
  [10, [[10, true]]],
  [16, [[16, true]]],
  [17, [[16, false]]],
  [30, [[16, false]]],
  [
    31,
    [
      [16, false],
      [32, true],
    ],
  ],
])("of %i phrases the survey stands at %j", (count, places) => {
  const items = addSearchSurveyToPhraseList(phrases(count));
  expect(
    items.flatMap((item, place) => ("searchSurvey" in item ? [[place, item.isLast]] : [])),
  ).toEqual(places);
});

test("lists items of the user's library only among the own matches", () => {
  // Personal playlist 1 matches and takes out group 11, and the clinic playlist with the same id
  // is dropped. Clinic playlist 3 takes out 13, and the starred group takes out 14. Groups 12 and
  // 15 stay in `api`, because the library items they belong to don't match "pain".
  const matches = getLibrarySearchMatches(" PAIN ", {
    personalPlaylists: [playlist(1, "My pain", 11), playlist(2, "Other", 12)],
    clinicPlaylists: [playlist(1, "Pain again"), playlist(3, "Pain of the clinic", 13)],
    starredGroups: [group(14, "Pain"), group(15, "Sleep")],
    foundGroups: [11, 12, 13, 14, 15].map((id) => group(id)),
  });
  const ids = Object.fromEntries(
    Object.entries(matches).map(([kind, list]: [string, { id: number }[]]) => [
      kind,
      list.map(({ id }) => id),
    ]),
  );
  expect(ids).toEqual({ personal: [1], clinic: [3], saved: [14], api: [12, 15] });
});
