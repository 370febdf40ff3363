import type { PhrasePair } from "#/content/phrasePairs";
import { network } from "#/platform/network";
import { withinLimit } from "#/platform/scheduling/withinLimit";
import { type AnswerReader, checkList, readJson, type ReadRecord } from "#/services/answerReaders";
import { ApiEndpoints } from "#/services/apiEndpoints";
import { askBackend } from "#/services/askBackend";
import { DeviceInfo } from "#/services/deviceInfo";
import type { ContentGroup, Language } from "#/services/records";
import { searchOnDeviceInTurns, type SearchScores } from "./searchOnDevice";

const LONGEST_SEARCH_MS = 5000;
/** How long the service isn't used after a timeout, so that the user doesn't wait again at the next word. */
const REST_AFTER_TIMEOUT_MS = 30_000;
let serviceRestsUntil = 0;

const readScored: ReadRecord<{ id: number; score: number }> = ({ id, score }) =>
  typeof id === "number" && typeof score === "number" ? { id, score } : undefined;
const byId = (list: unknown) =>
  new Map(checkList(list, readScored).map(({ id, score }) => [id, score]));

type Found = SearchScores["results"];
const readFound: AnswerReader<Found> = async (response) => {
  const answer = (await readJson(response)) as {
    results: Record<"labels" | "contentGroups", unknown>;
  };
  const { labels, contentGroups } = answer.results;
  return { phrases: byId(labels), contentGroups: byId(contentGroups) };
};

/** Uses the last known network state, since checking it can take seconds. */
function isServiceReachable(): boolean {
  if (Date.now() < serviceRestsUntil) return false;
  if (DeviceInfo.isEmulator() || network.current().isInternetReachable) return true;
  void network.refresh();
  return false;
}

/** The searched content, and the user's language. */
export interface SearchCorpus {
  phrases: readonly PhrasePair[];
  contentGroups: readonly ContentGroup[];
  userLanguage: Language | undefined;
  useVersion2: boolean;
}

/**
 * Asks the search service where it knows the language. The device searches where it doesn't, and where the service
 * fails, is too slow or finds nothing that is there to be seen. Gives nothing once aborted.
 */
export async function search(
  query: string,
  corpus: SearchCorpus,
  abort: AbortController,
): Promise<SearchScores | undefined> {
  const { phrases, contentGroups, userLanguage, useVersion2 } = corpus;
  const onDevice = (signal?: AbortSignal) => searchOnDeviceInTurns(query, corpus, signal);
  if (!userLanguage?.capabilities.smartSearch || !isServiceReachable())
    return onDevice(abort.signal);
  const address = ApiEndpoints.search(query, userLanguage.languageCode, useVersion2);
  const asked = askBackend(address, readFound, { signal: abort.signal });
  // The limit also covers the time before the request is sent, in which the token may have to be renewed.
  const answer = await withinLimit(asked, LONGEST_SEARCH_MS).catch(() => undefined);
  if (abort.signal.aborted) return undefined;
  if (!answer) {
    serviceRestsUntil = Date.now() + REST_AFTER_TIMEOUT_MS;
    abort.abort();
    return onDevice();
  }
  const isSeen = (found: Found) =>
    phrases.some(({ sourceTranslation }) => found.phrases.has(sourceTranslation.id)) ||
    contentGroups.some(({ id }) => found.contentGroups.has(id));
  return answer.ok && isSeen(answer.value)
    ? { results: answer.value, source: "intelligent_search" }
    : onDevice(abort.signal);
}
