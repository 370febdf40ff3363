// @vitest-environment jsdom
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import type { PhrasePair } from "#/content/phrasePairs";
import { network } from "#/platform/network";
import type { Language } from "#/services/records";
import { search } from "./search";

/**
 * Hoisted together with `vi.mock`, which vitest moves above the imports. Tests replace `answer`
 * and read the number of requests from `asked`.
 */
const service = vi.hoisted(() => ({ answer: (): unknown => undefined, asked: 0 }));
vi.mock("#/services/backendClient", () => ({
  callLmrApi: async () => {
    service.asked += 1;
    return new Response(JSON.stringify(await service.answer()));
  },
}));

const phrases = [{ id: 1, variants: [{ text: "Are you tired?" }] }].map((sourceTranslation) => ({
  sourceTranslation,
})) as PhrasePair[];
const english = { languageCode: "en-US", capabilities: { smartSearch: true } } as Language;
const corpus = { phrases, contentGroups: [], userLanguage: english, useVersion2: true };
const find = (query: string) =>
  search(query, corpus, new AbortController()).then((found) => [
    found?.source,
    found?.results.phrases.size,
  ]);

beforeEach(() => {
  // Also replaces `Date`, by which the search decides how long the service rests after a timeout.
  vi.useFakeTimers();
  // With a reachable network, only the service's answer or its rest can send a search to the
  // device.
  vi.spyOn(network, "current").mockReturnValue({
    isConnected: true,
    isInternetReachable: true,
    type: "wifi",
    cellularGeneration: null,
  });
  service.asked = 0;
});
afterEach(() => vi.useRealTimers());

const scored = (id: number) => ({ id, score: 1 });
// Each case finds the one phrase, so the source tells who found it. Id 7 is in neither list of the
// corpus, so that answer has nothing to show and the device takes over.
it.each([
  ["knows the text", { labels: [scored(1)], contentGroups: [] }, "intelligent_search"],
  ["doesn't know the misspelt text", { labels: [], contentGroups: [] }, "device"],
  ["finds what isn't shown here", { labels: [scored(7)], contentGroups: [scored(7)] }, "device"],
  ["answers with nonsense", { labels: [null], contentGroups: [] }, "device"],
])("finds the phrase when the service %s", async (_what, results, source) => {
  service.answer = () => ({ results });
  expect(await find("are you tierd")).toEqual([source, 1]);
});

it("waits five seconds for a service that doesn't respond, and not again at the next word", async () => {
  // Never settles, so only the time limit can end the wait.
  service.answer = () => new Promise(() => {});
  const first = find("are you tierd");
  await vi.advanceTimersByTimeAsync(5000);
  expect(await first).toEqual(["device", 1]);
  expect(await find("tired")).toEqual(["device", 1]);
  expect(service.asked).toBe(1);
  // The rest of 30 seconds began at the timeout. The service is asked again from the moment it
  // ends, so advancing by exactly that time is enough.
  await vi.advanceTimersByTimeAsync(30_000);
  service.answer = () => ({ results: { labels: [scored(1)], contentGroups: [] } });
  expect(await find("tired")).toEqual(["intelligent_search", 1]);
});
