import type { Culture, Id, IsoDate } from "#/services/records";

// Backends write ids, dates and missing values in several ways. These readers convert them to a single form.

/** Reads the value of a successful response. Throws if there is none. */
export type AnswerReader<T> = (response: Response) => Promise<T> | T;

/** Fills in missing fields of a record. Gives undefined if the record is unusable. */
export type ReadRecord<T> = (record: Partial<T>) => T | undefined;

/**
 * Whether the response is a web page, which guest networks and gateways send instead of the backend's response. The
 * content type doesn't tell: some backends send "text/html" for all texts and for empty responses.
 */
export const isPage = (body: string): boolean => /^\s*</.test(body);

const NO_CONTENT = 204;

async function readBody(response: Response): Promise<string> {
  const body = await response.text();
  if (isPage(body)) throw new TypeError("The answer is a page");
  return body;
}

/** Removes all fields that are null. */
function withoutNulls(value: unknown): unknown {
  if (typeof value !== "object" || value === null) return value;
  if (Array.isArray(value)) return value.map(withoutNulls);
  // A plain loop, since lists of phrases are long and phones are slow.
  const kept: Record<string, unknown> = {};
  for (const [name, member] of Object.entries(value))
    if (member !== null) kept[name] = withoutNulls(member);
  return kept;
}

/** Undefined for a response without content, which some backends send for an empty list. */
export async function readJson(response: Response): Promise<unknown> {
  if (response.status === NO_CONTENT) return undefined;
  const body = await readBody(response);
  const value: unknown = JSON.parse(body);
  // Most backends send no nulls, so the copy can be saved.
  return body.includes("null") ? withoutNulls(value) : value;
}

const asItIs = <T>(record: Partial<T>): T => record as T;

function check<T>(entry: unknown, readOne: ReadRecord<T>): T | undefined {
  const isRecord = typeof entry === "object" && entry !== null && !Array.isArray(entry);
  return isRecord ? readOne(entry as Partial<T>) : undefined;
}

export function readRecord<T>(readOne: ReadRecord<T> = asItIs): AnswerReader<T> {
  return async (response) => {
    const record = check((await readJson(response)) ?? {}, readOne);
    if (!record) throw new TypeError("The answer holds no usable record");
    return record;
  };
}

/** Leaves out unusable records. Throws if no record of a filled list is usable. */
export function checkList<T>(list: unknown, readOne: ReadRecord<T> = asItIs): T[] {
  if (!Array.isArray(list)) throw new TypeError("The answer is not a list");
  const records = list.flatMap((entry: unknown) => check(entry, readOne) ?? []);
  if (records.length === 0 && list.length > 0)
    throw new TypeError("The answer holds no usable record");
  return records;
}

export function readList<T>(readOne?: ReadRecord<T>): AnswerReader<T[]> {
  return async (response) => {
    const list = await readJson(response);
    return checkList(list === undefined ? [] : list, readOne);
  };
}

export const readText: AnswerReader<string> = readBody;

export const readBytes: AnswerReader<Uint8Array<ArrayBuffer>> = async (response) => {
  const bytes = new Uint8Array(await response.arrayBuffer());
  if (isPage(String.fromCharCode(...bytes.subarray(0, 100))))
    throw new TypeError("The answer is a page");
  return bytes;
};

const isCalledHtml = ({ headers }: Response): boolean =>
  /^text\/html\b/i.test(headers.get("Content-Type")?.trim() ?? "");

/** For responses without a value. Only checks that the response isn't a web page. */
export const readNothing: AnswerReader<void> = async (response) => {
  if (isCalledHtml(response) && isPage(await response.text().catch(() => "")))
    throw new TypeError("The answer is a page");
};

export const isId = (value: unknown): value is Id =>
  typeof value === "number" || (typeof value === "string" && value !== "");

/** Times without a zone are in UTC. Phones can't parse more than three decimals of a second. */
export function readDate(text: unknown): IsoDate | undefined {
  if (typeof text !== "string") return undefined;
  const short = text.trim().replace(/(\.\d{3})\d+/, "$1");
  const time = Date.parse(/T[^Z+-]*$/i.test(short) ? `${short}Z` : short);
  return Number.isNaN(time) ? undefined : new Date(time).toISOString();
}

/** The response's culture in the usual upper and lower case: "en-US" for "en-us". */
export function readCulture({ headers }: Response): Culture | undefined {
  const [language = "", ...parts] = headers.get("Content-Language")?.trim().split("-") ?? [];
  const inCase = (part: string) => {
    if (part.length === 2) return part.toUpperCase();
    const small = part.toLowerCase();
    return part.length === 4 ? small.charAt(0).toUpperCase() + small.slice(1) : small;
  };
  // Any other word would be stored as the app's language, for which there are no texts.
  return /^[a-z]{2,3}$/i.test(language)
    ? [language.toLowerCase(), ...parts.map(inCase)].join("-")
    : undefined;
}
