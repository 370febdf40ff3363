/*
 * Tests the device search on long phrase lists with typed queries, and on a small library for
 * which the exact order of ids is known. Scores are checked by their order rather than their
 * values. The last test compares the search that pauses with the one that doesn't, then aborts one
 * halfway.
 */
import { describe, expect, it, test } from "vitest";
import type { PhrasePair } from "#/content/phrasePairs";
import type { ContentGroup } from "#/services/records";
import { searchedPhrases } from "../../../bench/deviceSearch";
import { typedQueries } from "../../../bench/typedQueries";
import { searchOnDevice, searchOnDeviceInTurns } from "./searchOnDevice";

/**
 * The device gives better matches lower scores, so ascending order puts the best first.
 */
const inOrder = (scores: Map<number, number>) =>
  [...scores].sort(([, one], [, other]) => one - other).map(([id]) => id);

describe("ten thousand phrases", () => {
  it.each(typedQueries)("of %s: %j leads to the right one first", (culture, query, wanted) => {
    const phrases = searchedPhrases(culture);
    const [first] = inOrder(searchOnDevice(query, [], phrases).results.phrases);
    const found = phrases.find(({ sourceTranslation }) => sourceTranslation.id === first);
    expect(found?.sourceTranslation.variants[0]?.text).toMatch(wanted);
  });

  it("don't match 'fever' if they only contain its letters", () => {
    expect(searchOnDevice("fever", [], searchedPhrases("en-US")).results.phrases.size).toBe(0);
  });
});

/**
 * Ids are the places counted from 1. The last two phrases, one with an empty text and one without
 * variants, must never be found.
 */
const library = [
  ["Pain"],
  ["Have you any pain?"],
  ["Do you have pain in your shoulder when you wake up?"],
  ["Are you nervous, madam?", "Are you nervous, sir?"],
  ["Haben Sie Schmerzen im Unterbauch oder eine Blasenentzündung gehabt?"],
  [""],
  [],
].map((texts, place) => ({
  sourceTranslation: { id: place + 1, variants: texts.map((text) => ({ text })) },
})) as unknown as PhrasePair[];
const groups = ["Pain", "Night shift", "", "Pain at night"].map(
  (displayName, place) => ({ id: place + 1, displayName }) as ContentGroup,
);

// For "night pain", each word is in two of the three named groups, so both weigh the same. Group 4
// holds both, and the others reach only half of its sum, less than the share of 0.75. No phrase
// contains "night", so there "pain" alone decides and shorter texts come first.
test.each<[string, phrases: number[], groups: number[]]>([
  ["pain", [1, 2, 3], [1, 4]],
  ["  PAIN!  ", [1, 2, 3], [1, 4]],
  ["shoulder pain", [3], [1, 4]],
  ["night pain", [1, 2, 3], [4]],
  ["sir", [4], []],
  ["bauch", [5], []],
  ["Blasenentzundung", [5], []],
  ["$&(.*)[", [], []],
  ["", [], []],
])("%j finds phrases %j and groups %j", (query, phraseIds, groupIds) => {
  const { results } = searchOnDevice(query, groups, library);
  expect([inOrder(results.phrases), inOrder(results.contentGroups)]).toEqual([phraseIds, groupIds]);
});

test("an asynchronous search finds the same, and nothing once aborted", async () => {
  const phrases = searchedPhrases("en-US");
  const { signal } = new AbortController();
  expect(
    await searchOnDeviceInTurns("swollen knee", { contentGroups: groups, phrases }, signal),
  ).toEqual(searchOnDevice("swollen knee", groups, phrases));
  const abort = new AbortController();
  // The copy is a new array without a cached index, so the search has to build one.
  const found = searchOnDeviceInTurns(
    "knee",
    { contentGroups: groups, phrases: [...phrases] },
    abort.signal,
  );
  // The search has already run up to its first pause and reads the signal after it.
  abort.abort();
  expect(await found).toBeUndefined();
});
