import type { SavedSection } from "./savedSections";
import { isRecord, recordOrEmpty, type StoredRecord } from "./storedRecord";

/** A fetch under way ended with the process. Content without any data yet still counts as loading. */
function withoutFetches(section: StoredRecord): StoredRecord {
  const settled = { ...section };
  for (const field of Object.keys(section))
    if (field.startsWith("isFetching")) settled[field] = false;
  if ("isDataLoading" in section) {
    settled.isDataLoading = !hasValues(section.contentGroups) && !hasValues(section.entryPoints);
  }
  return settled;
}

function hasValues(map: unknown): boolean {
  return Object.values(recordOrEmpty(map)).some((value) => value !== undefined && value !== null);
}

/** What is missing or of the wrong kind takes its initial value, to any depth; a list loses its gaps. */
function fillFrom(initial: unknown, stored: unknown): unknown {
  if (initial === undefined || initial === null) return stored;
  if (Array.isArray(initial))
    return Array.isArray(stored) ? stored.filter((item) => item !== null) : initial;
  if (!isRecord(initial)) return typeof stored === typeof initial ? stored : initial;
  if (!isRecord(stored)) return initial;
  const filled = { ...stored };
  for (const [field, value] of Object.entries(initial))
    filled[field] = fillFrom(value, stored[field]);
  return filled;
}

/** Makes a section as read fit for the store. */
export function completeSection(section: SavedSection, stored: unknown): unknown {
  const filled = fillFrom(section.initial, stored);
  if (!isRecord(filled)) return filled;
  const completed = withoutFetches(filled);
  // The store walks through what is not frozen at the first change: thousands of phrases.
  for (const value of Object.values(completed)) Object.freeze(value);
  return completed;
}
