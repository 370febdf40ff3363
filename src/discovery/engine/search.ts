import type { PhrasePair } from "#/content/phrasePairs";
import { readRecord } from "#/services/answerReaders";
import { ApiEndpoints } from "#/services/apiEndpoints";
import { askBackend } from "#/services/askBackend";
import { isOnline } from "#/services/backendClient";
import type { ContentGroup, Language } from "#/services/records";
import { searchOnDeviceInTurns, type SearchScores } from "./searchOnDevice";

const LONGEST_SEARCH_MS = 5000;

interface ScoredId {
  id: number;
  score: number;
}
interface ServiceAnswer {
  results: { labels: ScoredId[]; contentGroups: ScoredId[] };
}
const readAnswer = readRecord<ServiceAnswer>((record) =>
  Array.isArray(record.results?.labels) && Array.isArray(record.results.contentGroups)
    ? (record as ServiceAnswer)
    : undefined,
);
const byId = (scored: readonly ScoredId[]) => new Map(scored.map(({ id, score }) => [id, score]));

/** Asks the search service where it knows the language, else searches on the device. Gives nothing once aborted. */
export async function search(
  query: string,
  contentGroups: readonly ContentGroup[] = [],
  phrases: readonly PhrasePair[] = [],
  userLanguage: Language | undefined,
  abort: AbortController,
  useVersion2: boolean,
): Promise<SearchScores | undefined> {
  const onDevice = (signal?: AbortSignal) =>
    searchOnDeviceInTurns(query, contentGroups, phrases, signal);
  if (!userLanguage?.capabilities.smartSearch || !(await isOnline())) return onDevice(abort.signal);
  let isTooSlow = false;
  const timer = setTimeout(() => {
    isTooSlow = true;
    abort.abort();
  }, LONGEST_SEARCH_MS);
  const address = ApiEndpoints.search(query, userLanguage.languageCode, useVersion2);
  const answer = await askBackend(address, readAnswer, { signal: abort.signal });
  clearTimeout(timer);
  if (answer.ok) {
    const { labels, contentGroups: groups } = answer.value.results;
    return {
      results: { phrases: byId(labels), contentGroups: byId(groups) },
      source: "intelligent_search",
    };
  }
  if (isTooSlow) return onDevice();
  return abort.signal.aborted ? undefined : onDevice(abort.signal);
}
