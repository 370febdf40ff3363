import { wait } from "#/platform/scheduling/wait";
import type { KeyValueStorage } from "#/platform/storage/types";
import { readLanguages } from "#/texts/contentRecords";
import { migrateState } from "./migrations";
import {
  completeSection,
  entryKey,
  placeSection,
  readSection,
  recordKey,
  VERSION,
  type SavedSection,
} from "./savedSections";
import { findTexts, type SavedTexts } from "./savedTexts";
import { isRecord, listOrEmpty, recordOrEmpty, type StoredRecord } from "./storedRecord";

export type ReportProblem = (problem: string, error?: unknown) => void;
/** Problems by which the user could lose something. */
export const userProblems = {
  unread: "Saved state is unavailable",
  unwritten: "What the user did could not be saved",
};

interface RestoredSection {
  section: SavedSection;
  value: unknown;
  /** Brought up from an earlier version, so that it has to be written anew. */
  isMigrated: boolean;
}

/** Before each new try to read a record, which something else may only be holding. */
const PAUSES_MS = [50, 100, 200, 400, 800];

interface RecordSource {
  storage: KeyValueStorage;
  report: ReportProblem;
  /** Told of a record that is there and can't be read. */
  spare(key: string): void;
}

async function readOne({ storage, report, spare }: RecordSource, key: string) {
  for (const pause of [...PAUSES_MS, undefined]) {
    try {
      return await storage.getItem(key);
    } catch (error) {
      if (pause !== undefined) await wait(pause);
      else report(`Unreadable: ${key}`, error);
    }
  }
  spare(key);
  return null;
}

/** Reads all keys at once and, where that fails, one by one: one bad record must not hide the others. */
async function readAll(source: RecordSource, keys: string[]) {
  try {
    return await source.storage.getMany(keys);
  } catch {
    const read = await Promise.allSettled(keys.map((key) => source.storage.getItem(key)));
    if (read.length > 0 && read.every(({ status }) => status === "rejected"))
      throw new Error("Storage is unreadable");
    const texts = await Promise.all(
      read.map((result, index) =>
        result.status === "fulfilled" ? result.value : readOne(source, keys[index]!),
      ),
    );
    return Object.fromEntries(texts.map((text, index) => [keys[index], text]));
  }
}

/** The steps change each section by itself, so one that fails costs that section only. */
const migrate = (section: SavedSection, value: unknown, fromVersion: number): unknown =>
  readSection(migrateState(placeSection({}, section, value), fromVersion), section);

interface SavedRecord {
  section: SavedSection;
  record: StoredRecord;
}

const entryNames = (record: StoredRecord) => listOrEmpty(record.entries).map(String);

/** By far the longest part of the state. */
interface LatePhrases {
  section: SavedSection;
  /** Languages with saved phrases, in the order in which they are needed. */
  cultures: string[];
}

function findLatePhrases(records: SavedRecord[]): LatePhrases | undefined {
  const saved = records.find(({ section }) => section.name === "entities.translations");
  // An older form has to be brought up to date as a whole.
  if (saved?.record.version !== VERSION) return undefined;
  const settings = recordOrEmpty(
    records.find(({ section }) => section.name === "settings")?.record.state,
  );
  const order = [settings.userLocale, settings.activeTargetLocale];
  const rank = (name: string) => (order.includes(name) ? order.indexOf(name) : order.length);
  const cultures = entryNames(saved.record).sort((one, other) => rank(one) - rank(other));
  return { section: saved.section, cultures };
}

export interface Restored {
  sections: RestoredSection[];
  /** What was left for later. */
  phrases: LatePhrases | undefined;
  readEntry(section: SavedSection, name: string): Promise<unknown>;
}

/** Gives every section that could be read; rejects only when nothing can be read at all. */
export async function restoreState(
  source: RecordSource,
  sections: SavedSection[],
  savedTexts?: Promise<SavedTexts>,
): Promise<Restored> {
  const { report } = source;
  const ahead = await savedTexts?.catch(() => undefined);
  const read = async (keys: string[]) => findTexts(ahead, keys) ?? (await readAll(source, keys));

  const parse = (key: string, text: string | null | undefined): unknown => {
    if (!text) return undefined;
    try {
      return JSON.parse(text);
    } catch (error) {
      report(`Unreadable: ${key}`, error);
      return undefined;
    }
  };

  /** One language of a section. */
  const parseEntry = (section: SavedSection, name: string, text: string | null | undefined) => {
    const key = entryKey(section, name);
    const parsed = parse(key, text);
    const isList = section.name === "entities.languages" && Array.isArray(parsed);
    const entry = isList ? readLanguages(parsed) : parsed;
    // Texts lie under their keys, all else is a list.
    const isFit = section.name === "entities.appTexts" ? isRecord(entry) : Array.isArray(entry);
    if (isFit) return Object.freeze(entry);
    if (entry !== undefined) report(`Of no known form: ${key}`);
    return undefined;
  };

  const texts = await read(sections.map(recordKey));
  const records = sections.flatMap((section): SavedRecord[] => {
    const record = parse(section.name, texts[recordKey(section)]);
    return isRecord(record) ? [{ section, record }] : [];
  });
  const phrases = findLatePhrases(records);
  const namesNow = ({ section, record }: SavedRecord) =>
    section === phrases?.section ? [] : entryNames(record);
  const keysNow = records.flatMap((saved) =>
    namesNow(saved).map((entry) => entryKey(saved.section, entry)),
  );
  const entryTexts = keysNow.length > 0 ? await read(keysNow) : {};

  async function restore(saved: SavedRecord): Promise<RestoredSection[]> {
    const { section, record } = saved;
    const version = typeof record.version === "number" ? record.version : 1;
    if (version > VERSION) {
      report(`From a later version: ${section.name}`);
      return [];
    }
    let value = record.state;
    if (Array.isArray(record.entries)) {
      const found: Record<string, unknown> = {};
      for (const name of namesNow(saved)) {
        const entry = parseEntry(section, name, entryTexts[entryKey(section, name)]);
        if (entry !== undefined) found[name] = entry;
      }
      value = found;
    }
    try {
      const current = version < VERSION ? migrate(section, value, version) : value;
      return [{ section, value: completeSection(section, current), isMigrated: version < VERSION }];
    } catch (error) {
      report(`Could not be brought up to date: ${section.name}`, error);
      return [];
    }
  }

  return {
    sections: (await Promise.all(records.map(restore))).flat(),
    phrases,
    readEntry: async (section, name) =>
      parseEntry(section, name, await readOne(source, entryKey(section, name))),
  };
}
