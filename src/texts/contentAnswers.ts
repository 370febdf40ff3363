import { callLmrApi } from "#/services/backendClient";
import { ApiEndpoints } from "#/services/apiEndpoints";
import type { PublicPackage } from "#/services/records";
import type { ReadRecord } from "./contentRecords";

const LONGEST_LOAD_MS = 180_000;

/** Asks for content, whose long lists take their time on a slow network. */
export const requestContent = (address: string): Promise<Response> =>
  callLmrApi(address, { longestLoadMs: LONGEST_LOAD_MS });

/** The culture whose data an answer holds, which the backend picks. */
export const getResponseLocale = (response: Response, requestedCulture: string): string =>
  response.headers.get("Content-Language") || requestedCulture;

const asItIs = <T>(record: Partial<T>): T => record as T;

/**
 * Reads an answer that must be a list. Anything else is a failure, so that it never reaches the store.
 * A record that can't be used is left out; a list of nothing else is no list.
 */
export async function readList<T>(
  response: Response,
  readRecord: ReadRecord<T> = asItIs,
): Promise<T[]> {
  if (!response.ok) throw new Error(`The backend answered with status ${response.status}`);
  const body: unknown = await response.json();
  if (!Array.isArray(body)) throw new TypeError("The backend's answer is not a list");
  const records: T[] = [];
  for (const entry of body as unknown[]) {
    const record = typeof entry === "object" && entry ? readRecord(entry) : undefined;
    if (record) records.push(record);
  }
  if (records.length === 0 && body.length > 0)
    throw new TypeError("The backend's answer holds no usable record");
  return records;
}

/** The same for lists that every language has: an empty one is a fault of the backend. */
export async function readFilledList<T>(
  response: Response,
  readRecord: ReadRecord<T>,
): Promise<T[]> {
  const list = await readList(response, readRecord);
  if (list.length === 0) throw new TypeError("The backend's answer is empty");
  return list;
}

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
