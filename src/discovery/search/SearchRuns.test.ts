/*
 * Drives `SearchRuns` with a fake search whose promises stay open until the test answers them, so
 * that overlapping searches can end in a chosen order. Each call is recorded with its query and
 * abort signal, and the outcome is read from the watched state. The cases cover overlapping runs,
 * clearing the field during a run, and when a stored answer is used instead of asking again.
 */
import { expect, test, vi } from "vitest";
import type { SearchScores } from "../searchEngine/searchOnDevice";
import { type ShownCorpus, SearchRuns } from "./SearchRuns";

const english: ShownCorpus = {
  phrases: [],
  contentGroups: [],
  userLanguage: undefined,
  useVersion2: true,
  userLocale: "en-US",
  targetLocale: "es-ES",
};
const find = (id: number, source: SearchScores["source"] = "intelligent_search"): SearchScores => ({
  results: { phrases: new Map([[id, 1]]), contentGroups: new Map() },
  source,
});

/** Starts searches that the test ends. */
function start() {
  const asked: { query: string; signal: AbortSignal; answer: (found?: SearchScores) => void }[] =
    [];
  // `update` calls this before it first waits, so the entry is in `asked` as soon as `update` has
  // returned its promise.
  const ask = vi.fn(
    (query: string, _corpus, abort: AbortController) =>
      new Promise<SearchScores | undefined>((answer) => {
        asked.push({ query, signal: abort.signal, answer });
      }),
  );
  const runs = new SearchRuns(ask);
  const shownId = () => [...(runs.state.get().found?.results.phrases.keys() ?? [])][0];
  return { runs, asked, shownId };
}

test("ignores the older one of two searches, even if it ends last", async () => {
  const { runs, asked, shownId } = start();
  const first = runs.update("pain", english);
  const second = runs.update("head", english);
  expect(asked[0]!.signal.aborted).toBe(true);
  asked[1]!.answer(find(2));
  await second;
  asked[0]!.answer(find(1));
  await first;
  expect(shownId()).toBe(2);
  expect(runs.state.get().isLoading).toBe(false);
});

test("keeps the results until the next search ends, and clears them with the field", async () => {
  const { runs, asked, shownId } = start();
  const first = runs.update("pain", english);
  asked[0]!.answer(find(1));
  await first;
  const second = runs.update("head", english);
  expect(runs.state.get()).toMatchObject({ isLoading: true, source: "intelligent_search" });
  expect(shownId()).toBe(1);
  // Replaces the current controller, so the answer given next belongs to a run that no longer
  // counts and is dropped.
  runs.reset();
  asked[1]!.answer(find(2));
  await second;
  expect(runs.state.get()).toEqual({ found: undefined, isLoading: false, source: "" });
});

test.each<[string, SearchScores["source"], string, Partial<ShownCorpus>, boolean]>([
  ["the same text in other letters", "intelligent_search", "PAIN", {}, false],
  ["another patient language", "intelligent_search", "pain", { targetLocale: "fr-FR" }, true],
  ["new phrases, found by the service", "intelligent_search", "pain", { phrases: [] }, false],
  ["new phrases, found on the device", "device", "pain", { phrases: [] }, true],
])("%s", async (_case, source, query, change, isAskedAgain) => {
  const { runs, asked } = start();
  const first = runs.update("pain", english);
  asked[0]!.answer(find(1, source));
  await first;
  // The spread keeps the same `phrases` array unless the case replaces it. Device answers are
  // compared by the identity of that array, so even another empty one counts as new content.
  void runs.update(query, { ...english, ...change });
  expect(asked).toHaveLength(isAskedAgain ? 2 : 1);
});
