import { callLmrApi } from "#/services/backendClient";
import { ApiEndpoints } from "#/services/apiEndpoints";
import type { PublicPackage } from "#/services/records";

/** The culture whose data an answer holds, which the backend picks. */
export const getResponseLocale = (response: Response, requestedCulture: string): string =>
  response.headers.get("Content-Language") || requestedCulture;

/** Reads an answer that must be a list. Anything else is a failure, so that it never reaches the store. */
export async function readList<T>(response: Response): Promise<T[]> {
  if (!response.ok) throw new Error(`The backend answered with status ${response.status}`);
  const body: unknown = await response.json();
  if (!Array.isArray(body)) throw new TypeError("The backend's answer is not a list");
  return body as T[];
}

export interface ContentAnswer<T> {
  list: T[];
  culture: string;
}

export async function fetchContent<T>(
  address: string,
  requestedCulture: string,
): Promise<ContentAnswer<T>> {
  const response = await callLmrApi(address);
  return {
    list: await readList<T>(response),
    culture: getResponseLocale(response, requestedCulture),
  };
}

export const fetchPublicPackageList = async (culture?: string): Promise<PublicPackage[]> =>
  readList<PublicPackage>(await callLmrApi(ApiEndpoints.getPublicPackage(culture)));
