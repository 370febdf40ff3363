import { ApiEndpoints } from "#/services/apiEndpoints";
import { readCulture, readList, type ReadRecord } from "#/services/answerReaders";
import { type Answer, askBackend } from "#/services/askBackend";
import { getStore } from "#/state/storeHandle";
import { readAppText, readContentGroup, readLanguage, readPhrase } from "./contentRecords";

/** Long lists take minutes on a slow network. */
const options = { longestLoadMs: 180_000 };

export interface InCulture<T> {
  /** Chosen by the backend: a request for Canadian French may be answered in French. */
  culture: string;
  list: T[];
}

let isForVisitors = false;
const onNoToken = () => {
  isForVisitors = true;
};

/** Whether texts or languages were fetched without a user. After the sign-in the backend may have different ones. */
export function takeIsForVisitors(): boolean {
  const wasForVisitors = isForVisitors;
  isForVisitors = false;
  return wasForVisitors;
}

const ask = <T>(
  address: string,
  culture: string,
  readOne: ReadRecord<T>,
): Promise<Answer<InCulture<T>>> =>
  askBackend(
    address,
    async (response) => ({
      culture: readCulture(response) ?? culture,
      list: await readList(readOne)(response),
    }),
    // Before the sign-in these requests don't wait for a token.
    { ...options, ...(!getStore().getState().auth.isSignedIn && { onNoToken }) },
  );

export const askForAppTexts = (culture: string) =>
  ask(ApiEndpoints.getAppTexts(culture), culture, readAppText);

export const askForLanguages = (culture: string) =>
  ask(ApiEndpoints.getLanguages(culture), culture, readLanguage);

export const askForPhrases = (culture: string) =>
  ask(ApiEndpoints.getPhrases(culture), culture, readPhrase);

export const askForContentGroups = (
  culture: string,
  packageKeys: string[],
  countryCode: string | undefined,
) =>
  ask(ApiEndpoints.getContentGroups(culture, packageKeys, countryCode), culture, readContentGroup);

/** Fetches the groups of an entry point, without duplicates. */
export const askForEntryPoint = (key: string, packageKeys: string[]) =>
  askBackend(
    ApiEndpoints.getContentEntryPoint(key, packageKeys),
    async (response) => {
      const entries = await readList<{ contentGroupIds?: number[] }>()(response);
      return [...new Set(entries.flatMap(({ contentGroupIds }) => contentGroupIds ?? []))];
    },
    options,
  );
