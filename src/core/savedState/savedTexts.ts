import { wait } from "#/platform/scheduling/wait";
import { storage } from "#/platform/storage";
import type { KeyValueStorage } from "#/platform/storage/types";
import type { ReportProblem } from "./restoreState";
import { LATE_KEYS, PERSIST_KEY, PHRASES, VERSION } from "./savedSections";
import { parseText, recordOrEmpty } from "./storedRecord";

export type SavedTexts = Record<string, string>;

const ask = (from: KeyValueStorage) => from.getStarting(PERSIST_KEY, LATE_KEYS);

let texts: Promise<SavedTexts> | undefined = ask(storage);
texts.catch(() => {
  // Whoever takes them asks again.
});

/** What was asked for when this module was read: before most of the code, so that it is there when that is. */
export function takeSavedTexts(): Promise<SavedTexts> | undefined {
  const taken = texts;
  texts = undefined;
  return taken;
}

/** Before each new try to read a record, which something else may only be holding. */
const PAUSES_MS = [50, 100, 200, 400, 800];

/** Nothing for a record that stays unreadable. */
export async function readText(from: KeyValueStorage, key: string, report: ReportProblem) {
  for (const pause of [...PAUSES_MS, undefined]) {
    try {
      return (await from.getItem(key)) ?? undefined;
    } catch (error) {
      if (pause !== undefined) await wait(pause);
      else report(`Unreadable: ${key}`, error);
    }
  }
  return undefined;
}

/** All but the phrases. One bad record must not hide the others, so they are read one by one where there is one. */
export async function readTexts(from: KeyValueStorage, report: ReportProblem): Promise<SavedTexts> {
  try {
    return await ask(from);
  } catch {
    const keys = (await from.keys()).filter(
      (key) => key.startsWith(PERSIST_KEY) && !LATE_KEYS.some((late) => key.startsWith(late)),
    );
    const found = await Promise.all(
      keys.map(async (key) => [key, await readText(from, key, report)] as const),
    );
    const readable = found.filter((entry): entry is [string, string] => entry[1] !== undefined);
    if (keys.length > 0 && readable.length === 0) throw new Error("Storage is unreadable");
    return Object.fromEntries(readable);
  }
}

/** Phrases of an older form have to be brought up to date as a whole, and before anything else is written. */
export async function withOldPhrases(
  from: KeyValueStorage,
  saved: SavedTexts,
): Promise<SavedTexts> {
  const { version = VERSION } = recordOrEmpty(parseText(saved[PHRASES]));
  return version === VERSION ? saved : { ...saved, ...(await from.getStarting(`${PHRASES}/`)) };
}
