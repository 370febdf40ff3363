import type { KeyValueStorage } from "#/platform/storage/types";
import { migrations } from "./migrations";
import {
  completeSection,
  entryKey,
  placeSection,
  readSection,
  recordKey,
  VERSION,
  type SavedSection,
} from "./savedSections";
import { isRecord, listOrEmpty, recordOrEmpty, type StoredRecord } from "./storedRecord";

export type ReportProblem = (problem: string, error?: unknown) => void;

export interface RestoredSection {
  section: SavedSection;
  value: unknown;
  /** Brought up from an earlier version, so that it has to be written anew. */
  isMigrated: boolean;
}

/** Reads all keys at once and, where that fails, one by one: one bad record must not hide the others. */
async function readAll(storage: KeyValueStorage, keys: string[], report: ReportProblem) {
  try {
    return await storage.getMany(keys);
  } catch {
    const read = await Promise.allSettled(keys.map((key) => storage.getItem(key)));
    if (read.length > 0 && read.every(({ status }) => status === "rejected"))
      throw new Error("Storage is unreadable");
    return Object.fromEntries(
      read.map((result, index) => {
        if (result.status === "rejected") report(`Unreadable: ${keys[index]}`, result.reason);
        return [keys[index], result.status === "fulfilled" ? result.value : null];
      }),
    );
  }
}

/** The steps change each section by itself, so one that fails costs that section only. */
function migrate(section: SavedSection, value: unknown, fromVersion: number): unknown {
  let state = placeSection({}, section, value);
  for (let version = fromVersion + 1; version <= VERSION; version++)
    state = migrations[version]?.(state) ?? state;
  return readSection(state, section);
}

/** The phrases of languages that nobody speaks right now can follow when the first screen stands. */
function findLateEntries({ section, record }: SavedRecord, settings: StoredRecord): string[] {
  if (section.name !== "entities.translations" || record.version !== VERSION) return [];
  const spoken = [settings.userLocale, settings.activeTargetLocale];
  return entryNames(record).filter((entry) => !spoken.includes(entry));
}

interface SavedRecord {
  section: SavedSection;
  record: StoredRecord;
}

const entryNames = (record: StoredRecord) => listOrEmpty(record.entries).map(String);

export interface Restored {
  sections: RestoredSection[];
  /** Reads what was left for later, by section. */
  readLateEntries(): Promise<{ section: SavedSection; entries: StoredRecord }[]>;
}

/** Gives every section that could be read; rejects only when nothing can be read at all. */
export async function restoreState(
  storage: KeyValueStorage,
  sections: SavedSection[],
  report: ReportProblem,
): Promise<Restored> {
  const parse = (key: string, text: string | null | undefined): unknown => {
    if (!text) return undefined;
    try {
      return JSON.parse(text);
    } catch (error) {
      report(`Unreadable: ${key}`, error);
      return undefined;
    }
  };

  const texts = await readAll(storage, sections.map(recordKey), report);
  const records = sections.flatMap((section): SavedRecord[] => {
    const record = parse(section.name, texts[recordKey(section)]);
    return isRecord(record) ? [{ section, record }] : [];
  });
  const settings = recordOrEmpty(
    records.find(({ section }) => section.name === "settings")?.record.state,
  );
  const late = new Map(records.map((saved) => [saved.section, findLateEntries(saved, settings)]));
  const namesNow = ({ section, record }: SavedRecord) =>
    entryNames(record).filter((entry) => !late.get(section)?.includes(entry));
  const keysNow = records.flatMap((saved) =>
    namesNow(saved).map((entry) => entryKey(saved.section, entry)),
  );
  const entryTexts = keysNow.length > 0 ? await readAll(storage, keysNow, report) : {};

  function restore(saved: SavedRecord): RestoredSection[] {
    const { section, record } = saved;
    const version = typeof record.version === "number" ? record.version : 1;
    if (version > VERSION) {
      report(`From a later version: ${section.name}`);
      return [];
    }
    let value = record.state;
    if (Array.isArray(record.entries)) {
      const found = namesNow(saved).map((entry) => {
        const key = entryKey(section, entry);
        return [entry, parse(key, entryTexts[key])] as const;
      });
      value = Object.fromEntries(found.filter(([, entry]) => entry !== undefined));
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
    sections: records.flatMap(restore),
    async readLateEntries() {
      const found = [];
      for (const [section, names] of late) {
        const entries: StoredRecord = {};
        // One by one, so that the thread is free in between.
        for (const name of names) {
          const key = entryKey(section, name);
          const text = await storage
            .getItem(key)
            .catch((error: unknown) => report(`Unreadable: ${key}`, error));
          const entry = parse(key, text ?? null);
          if (entry !== undefined) entries[name] = Object.freeze(entry);
        }
        if (names.length > 0) found.push({ section, entries });
      }
      return found;
    },
  };
}
