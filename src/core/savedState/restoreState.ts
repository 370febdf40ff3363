import { readLanguages } from "#/texts/contentRecords";
import { migrateState } from "./migrations";
import type { ReportProblem } from "./problems";
import {
  completeSection,
  entryKey,
  placeSection,
  readSection,
  recordKey,
  type SavedSection,
  VERSION,
} from "./savedSections";
import type { SavedTexts } from "./savedTexts";
import { isRecord, parseText, recordOrEmpty, type StoredRecord } from "./storedRecord";

/** Of a section that is saved by entry. */
export interface SavedEntry {
  section: SavedSection;
  name: string;
}

interface RestoredSection {
  section: SavedSection;
  value: unknown;
  /** Brought up from an earlier version, so that it has to be written anew. */
  isMigrated: boolean;
}

export interface Restored {
  sections: RestoredSection[];
  /** Not among the texts: the phrases, by far the longest part. The languages needed first come first. */
  lateEntries: SavedEntry[];
}

/** One language of a section. */
export function parseEntry({ section }: SavedEntry, text: string | null | undefined): unknown {
  const parsed = parseText(text);
  const isList = section.name === "entities.languages" && Array.isArray(parsed);
  const entry = isList ? readLanguages(parsed) : parsed;
  // Texts lie under their keys, all else is a list.
  const isFit = section.name === "entities.appTexts" ? isRecord(entry) : Array.isArray(entry);
  return isFit ? Object.freeze(entry) : undefined;
}

/** Gives every section that is whole. What is damaged costs no more than itself. */
export function restoreState(
  texts: SavedTexts,
  sections: SavedSection[],
  report: ReportProblem,
): Restored {
  const lateEntries: SavedEntry[] = [];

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
      for (const entry of record.entries.map((name) => ({ section, name: String(name) }))) {
        const entryText = texts[entryKey(section, entry.name)];
        const content = parseEntry(entry, entryText);
        if (content !== undefined) found[entry.name] = content;
        else if (entryText) report(`Unreadable: ${entryKey(section, entry.name)}`);
        else lateEntries.push(entry);
      }
      value = found;
    }
    const isMigrated = version < VERSION;
    try {
      // The steps change each section by itself, so one that fails costs that section only.
      const current = isMigrated
        ? readSection(migrateState(placeSection({}, section, value), version), section)
        : value;
      return [{ section, value: completeSection(section, current), isMigrated }];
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
