/*
 * Checks how a list's own phrases and the library's matches are merged, which headings appear, and
 * how positions are counted across them.
 */
import { expect, it } from "vitest";
import type { PhrasePair } from "../phrasePairs";
import { buildPhraseListRows, getRowKey, getSearchListIndex } from "./phraseListRows";

/**
 * The cast allows pairs with nothing but an id, which is all that these tests read.
 */
const pair = (id: number) => ({ sourceTranslation: { id } }) as PhrasePair;

it("lists what the library has beside the list's own phrases, each once", () => {
  const search = { phrases: [pair(2), pair(9)], isSearching: false, failed: false };
  const { rows, outsideIds } = buildPhraseListRows([pair(1), pair(2)], search, true);
  expect(rows.map(getRowKey)).toEqual([
    "list_search_current",
    "phrase_list_1",
    "phrase_list_2",
    "list_search_outside",
    "phrase_list_9",
  ]);
  expect([...outsideIds]).toEqual([9]);
  expect(rows.at(-1)).toHaveProperty("addToList", true);
  // Row 4 has two headings before it, so its index is 4 - 2 = 2.
  expect([1, 2, 4].map((row) => getSearchListIndex(rows, row))).toEqual([0, 1, 2]);
});

// Without phrases the rows are headings only: the second one stays while searching or after a
// failure, and goes if nothing was found.
it.each([
  [{ isSearching: true, failed: false }, 2],
  [{ isSearching: false, failed: true }, 2],
  [{ isSearching: false, failed: false }, 1],
])("says what became of the search elsewhere: %o", (state, headings) => {
  expect(buildPhraseListRows([], { phrases: [], ...state }, false).rows).toHaveLength(headings);
});
