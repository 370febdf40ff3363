import type { SavedSection } from "./savedSections";
import { isRecord, recordOrEmpty, type StoredRecord } from "./storedRecord";

/** Marks all fetches as ended, since those of a former run are gone. Content without any data counts as loading. */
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

/**
 * Fills in the initial value, at any depth, where the stored one is missing or of another type. Drops gaps in lists.
 */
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

/** Repairs a section as it was read, so that the app can rely on its form. */
export function completeSection(section: SavedSection, stored: unknown): unknown {
  const filled = fillFrom(section.initial, stored);
  if (!isRecord(filled)) return filled;
  const completed = withoutFetches(filled);
  // Else the store would freeze thousands of phrases one by one at the first change.
  for (const value of Object.values(completed)) Object.freeze(value);
  return completed;
}
