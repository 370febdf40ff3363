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
import { isRecord, listOrEmpty, type StoredRecord } from "./storedRecord";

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

/** Gives every section that could be read; rejects only when nothing can be read at all. */
export async function restoreState(
  storage: KeyValueStorage,
  sections: SavedSection[],
  report: ReportProblem,
): Promise<RestoredSection[]> {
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
  const records = sections.flatMap((section): { section: SavedSection; record: StoredRecord }[] => {
    const record = parse(section.name, texts[recordKey(section)]);
    return isRecord(record) ? [{ section, record }] : [];
  });
  const entryKeys = records.flatMap(({ section, record }) =>
    listOrEmpty(record.entries).map((entry) => entryKey(section, String(entry))),
  );
  const entryTexts = entryKeys.length > 0 ? await readAll(storage, entryKeys, report) : {};

  return records.flatMap(({ section, record }): RestoredSection[] => {
    const version = typeof record.version === "number" ? record.version : 1;
    if (version > VERSION) {
      report(`From a later version: ${section.name}`);
      return [];
    }
    let value = record.state;
    if (Array.isArray(record.entries)) {
      const found = record.entries.map((entry) => {
        const key = entryKey(section, String(entry));
        return [String(entry), parse(key, entryTexts[key])] as const;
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
  });
}
