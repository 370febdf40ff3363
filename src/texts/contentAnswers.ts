import { callLmrApi } from "#/services/backendClient";
import { ApiEndpoints } from "#/services/apiEndpoints";
import type { PublicPackage } from "#/services/records";
import type { AnswerReader, ReadRecord } from "#/services/answerReaders";
import * as readers from "#/services/answerReaders";

const LONGEST_LOAD_MS = 180_000;

/** Asks for content, whose long lists take their time on a slow network. */
export const requestContent = (address: string): Promise<Response> =>
  callLmrApi(address, { longestLoadMs: LONGEST_LOAD_MS });

/** The culture whose data an answer holds, which the backend picks. */
export const getResponseLocale = (response: Response, requestedCulture: string): string =>
  response.headers.get("Content-Language") || requestedCulture;

async function readWith<T>(response: Response, read: AnswerReader<T[]>): Promise<T[]> {
  if (!response.ok) throw new Error(`The backend answered with status ${response.status}`);
  return read(response);
}

export const readList = <T>(response: Response, readRecord?: ReadRecord<T>) =>
  readWith(response, readers.readList(readRecord));

export const readFilledList = <T>(response: Response, readRecord: ReadRecord<T>) =>
  readWith(response, readers.readFilledList(readRecord));

export interface ContentAnswer<T> {
  list: T[];
  culture: string;
}

export async function fetchContent<T>(
  address: string,
  requestedCulture: string,
  readRecord: ReadRecord<T>,
): Promise<ContentAnswer<T>> {
  const response = await requestContent(address);
  return {
    list: await readList(response, readRecord),
    culture: getResponseLocale(response, requestedCulture),
  };
}

export const fetchPublicPackageList = async (culture?: string): Promise<PublicPackage[]> =>
  readList<PublicPackage>(await requestContent(ApiEndpoints.getPublicPackage(culture)));
