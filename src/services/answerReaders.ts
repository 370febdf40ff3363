/** Takes the value out of a successful answer, and throws when it holds none. */
export type AnswerReader<T> = (response: Response) => Promise<T> | T;

/** Completes a record that lacks something, and gives nothing for one that can't be used at all. */
export type ReadRecord<T> = (record: Partial<T>) => T | undefined;

/** Guest networks and gateways answer in the backend's place, with a page. */
export const isPage = ({ headers }: Response): boolean =>
  /^text\/html\b/i.test(headers.get("Content-Type")?.trim() ?? "");

const asItIs = <T>(record: Partial<T>): T => record as T;

function check<T>(entry: unknown, readOne: ReadRecord<T>): T | undefined {
  const isRecord = typeof entry === "object" && entry !== null && !Array.isArray(entry);
  return isRecord ? readOne(entry as Partial<T>) : undefined;
}

export function readRecord<T>(readOne: ReadRecord<T> = asItIs): AnswerReader<T> {
  return async (response) => {
    const record = check(await response.json(), readOne);
    if (!record) throw new TypeError("The answer holds no usable record");
    return record;
  };
}

/** Leaves out records that can't be used. A list of nothing else is no list. */
export function checkList<T>(list: unknown, readOne: ReadRecord<T> = asItIs): T[] {
  if (!Array.isArray(list)) throw new TypeError("The answer is not a list");
  const records = list.flatMap((entry: unknown) => check(entry, readOne) ?? []);
  if (records.length === 0 && list.length > 0)
    throw new TypeError("The answer holds no usable record");
  return records;
}

export function readList<T>(readOne?: ReadRecord<T>): AnswerReader<T[]> {
  return async (response) => checkList(await response.json(), readOne);
}

export const readText: AnswerReader<string> = (response) => response.text();

/** For changes whose answer says no more than that they were made. */
export const readNothing: AnswerReader<void> = () => {};
