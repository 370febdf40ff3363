import { storage } from "#/platform/storage";
import type { KeyValueStorage } from "#/platform/storage/types";
import type { ReportProblem } from "./restoreState";
import { PERSIST_KEY, PHRASES, VERSION } from "./savedSections";
import { parseText, recordOrEmpty } from "./storedRecord";

export type SavedTexts = Record<string, string>;

/** Not needed for the first screen. */
const LATE = `${PHRASES}/`;

const ask = (from: KeyValueStorage) => from.getStarting(PERSIST_KEY, [LATE]);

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

/** All but the phrases. */
export async function readTexts(from: KeyValueStorage, ahead = ask(from)): Promise<SavedTexts> {
  const saved = await ahead;
  // Phrases of an older form have to be brought up to date as a whole.
  const { version = VERSION } = recordOrEmpty(parseText(saved[PHRASES]));
  return version === VERSION ? saved : { ...saved, ...(await from.getStarting(LATE)) };
}

/** Where one record is bad, it must not hide the others. */
export async function readOneByOne(
  from: KeyValueStorage,
  report: ReportProblem,
): Promise<SavedTexts> {
  const found: SavedTexts = {};
  let failure: unknown;
  for (const key of await from.keys()) {
    if (!key.startsWith(PERSIST_KEY) || key.startsWith(LATE)) continue;
    try {
      found[key] = (await from.getItem(key)) ?? "";
    } catch (error) {
      failure = error;
      report(`Unreadable: ${key}`, error);
    }
  }
  if (failure && Object.keys(found).length === 0) throw failure;
  return found;
}
