import type { PhrasePair } from "#/content/phrasePairs";
import { readRecord } from "#/services/answerReaders";
import { ApiEndpoints } from "#/services/apiEndpoints";
import { askBackend } from "#/services/askBackend";
import { isOnline } from "#/services/backendClient";
import type { ContentGroup, Language } from "#/services/records";

export interface SearchScores {
  results: { phrases: Record<number, number>; contentGroups: Record<number, number> };
  /** The search service gives better matches a higher score, the device a lower one. */
  source: "intelligent_search" | "device";
}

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
const byId = (scored: readonly ScoredId[]) =>
  Object.fromEntries(scored.map(({ id, score }) => [id, score]));

/** Asks the search service where it knows the language, else searches on the device. Gives nothing once aborted. */
export async function search(
  query: string,
  contentGroups: readonly ContentGroup[] = [],
  phrases: readonly PhrasePair[] = [],
  userLanguage: Language | undefined,
  abort: AbortController,
  useVersion2: boolean,
): Promise<SearchScores | undefined> {
  const onDevice = () => searchOnDevice(query, contentGroups, phrases);
  if (!userLanguage?.capabilities.smartSearch || !(await isOnline())) return onDevice();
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
  return abort.signal.aborted && !isTooSlow ? undefined : onDevice();
}

/** The further behind the query stands in a text, the worse the match. */
function scoreText(text: string, query: string): number | undefined {
  const place = text.toLowerCase().indexOf(query);
  return place < 0 ? undefined : place / text.length;
}

export function searchOnDevice(
  query: string,
  contentGroups: readonly ContentGroup[],
  phrases: readonly PhrasePair[],
): SearchScores {
  const wanted = query.trim().toLowerCase();
  const found = (id: number, texts: readonly string[]) => {
    const scores = texts.flatMap((text) => scoreText(text, wanted) ?? []);
    return scores.length > 0 ? [[id, Math.min(...scores)] as const] : [];
  };
  return {
    results: {
      phrases: Object.fromEntries(
        phrases.flatMap(({ sourceTranslation: { id, variants } }) =>
          found(
            id,
            variants.map(({ text }) => text),
          ),
        ),
      ),
      contentGroups: Object.fromEntries(
        contentGroups.flatMap(({ id, displayName }) => found(id, [displayName])),
      ),
    },
    source: "device",
  };
}
