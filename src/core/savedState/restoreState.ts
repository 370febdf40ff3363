import { readLanguages } from "#/texts/contentRecords";
import { migrateState } from "../formerVersions/migrations";
import { completeSection } from "./completeSection";
import type { ReportProblem } from "./problems";
import {
  entryKey,
  placeSection,
  readSection,
  recordKey,
  type SavedSection,
  VERSION,
} from "./savedSections";
import type { SavedTexts } from "./savedTexts";
import { isRecord, parseText, recordOrEmpty, type StoredRecord } from "./storedRecord";

/** Names one entry of a section that is saved by entry. */
export interface SavedEntry {
  section: SavedSection;
  name: string;
}

interface RestoredSection {
  section: SavedSection;
  value: unknown;
  /** It came from an earlier version, and has to be written in its new form. */
  isMigrated: boolean;
}

export interface Restored {
  sections: RestoredSection[];
  /** The phrases, which are read later since they take longest. The user's languages come first. */
  lateEntries: SavedEntry[];
}

/** Checks one language of a section. Gives undefined if it is damaged. */
export function readEntry({ name }: SavedSection, stored: unknown): unknown {
  // App texts are a record by key, all else is a list.
  const isFit = name === "entities.appTexts" ? isRecord(stored) : Array.isArray(stored);
  if (!isFit) return undefined;
  return Object.freeze(name === "entities.languages" ? readLanguages(stored as unknown[]) : stored);
}

/** Restores every section from the saved texts. Damaged ones are reported and left out. */
export function restoreState(
  texts: SavedTexts,
  sections: SavedSection[],
  report: ReportProblem,
): Restored {
  const lateEntries: SavedEntry[] = [];

  function readEntries(section: SavedSection, stored: unknown): StoredRecord {
    const read: StoredRecord = {};
    for (const [name, entry] of Object.entries(recordOrEmpty(stored))) {
      const content = readEntry(section, entry);
      if (content === undefined) report(`Unreadable: ${entryKey(section, name)}`);
      else read[name] = content;
    }
    return read;
  }

  function restore(section: SavedSection): RestoredSection[] {
    const text = texts[recordKey(section)];
    const record = parseText(text);
    if (!isRecord(record)) {
      if (text) report(`Unreadable: ${section.name}`);
      return [];
    }
    const version = typeof record.version === "number" ? record.version : 1;
    if (version > VERSION) {
      report(`From a later version: ${section.name}`);
      return [];
    }
    let value = record.state;
    if (Array.isArray(record.entries)) {
      const found: StoredRecord = {};
      for (const name of record.entries.map(String)) {
        const entryText = texts[entryKey(section, name)];
        if (entryText) found[name] = parseText(entryText);
        else lateEntries.push({ section, name });
      }
      value = found;
    }
    const isMigrated = version < VERSION;
    try {
      // Each section is migrated by itself, so that a failing step costs only that section.
      if (isMigrated)
        value = readSection(migrateState(placeSection({}, section, value), version), section);
      if (section.isSavedByEntry) value = readEntries(section, value);
      return [{ section, value: completeSection(section, value), isMigrated }];
    } catch (error) {
      report(`Could not be brought up to date: ${section.name}`, error);
      return [];
    }
  }

  const restored = sections.flatMap(restore);
  const settings = restored.find(({ section }) => section.name === "settings");
  const { userLocale, activeTargetLocale } = recordOrEmpty(settings?.value);
  const first = [activeTargetLocale, userLocale];
  const rankOf = ({ name }: SavedEntry) => first.indexOf(name);
  lateEntries.sort((one, other) => rankOf(other) - rankOf(one));
  return { sections: restored, lateEntries };
}
