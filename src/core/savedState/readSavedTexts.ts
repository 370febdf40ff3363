import { wait } from "#/platform/scheduling/wait";
import type { KeyValueStorage } from "#/platform/storage/types";
import { takeOverFormerState } from "../formerVersions/formerState";
import type { ReportProblem } from "./problems";
import { PERSIST_KEY, PHRASES, type SavedSection, VERSION } from "./savedSections";
import { askForTexts, LATE, type SavedTexts } from "./savedTexts";
import { parseText, recordOrEmpty } from "./storedRecord";

const FIRST_PAUSE_MS = 50;
/** A shorter failure may only be a lock, which passes. After that the records are read one by one. */
const PATIENCE_MS = 800;
const LONGEST_PAUSE_MS = 15_000;

async function readAtOnce(storage: KeyValueStorage, ahead = askForTexts(storage)) {
  const texts = await ahead;
  // Migrations need the phrases of all languages at once.
  const { version = VERSION } = recordOrEmpty(parseText(texts[PHRASES]));
  return version === VERSION ? texts : { ...texts, ...(await storage.getStarting(LATE)) };
}

/** Reads record by record, so that an unreadable one costs only itself. */
async function readOneByOne(storage: KeyValueStorage, report: ReportProblem): Promise<SavedTexts> {
  const found: SavedTexts = {};
  let failure: unknown;
  for (const key of await storage.keys()) {
    if (!key.startsWith(PERSIST_KEY) || key.startsWith(LATE)) continue;
    try {
      found[key] = (await storage.getItem(key)) ?? "";
    } catch (error) {
      failure = error;
      report(`Unreadable: ${key}`, error);
    }
  }
  if (failure && Object.keys(found).length === 0) throw failure;
  return found;
}

/** Reads all that is saved except for the phrases. After a failure it tries again until it succeeds. */
export async function readSavedTexts(
  storage: KeyValueStorage,
  sections: SavedSection[],
  report: ReportProblem,
  onFailure: (error: unknown) => void,
  /** The first answer, where it was asked for before. */
  ahead?: Promise<SavedTexts>,
): Promise<SavedTexts> {
  for (let pause = FIRST_PAUSE_MS; ; pause = Math.min(2 * pause, LONGEST_PAUSE_MS)) {
    const isLastResort = pause >= PATIENCE_MS;
    try {
      const texts = await readAtOnce(storage, ahead).catch((error: unknown) => {
        if (isLastResort) return readOneByOne(storage, report);
        throw error;
      });
      return texts[PERSIST_KEY] ? await takeOverFormerState(storage, sections) : texts;
    } catch (error) {
      if (isLastResort) onFailure(error);
      ahead = undefined;
      await wait(pause);
    }
  }
}
