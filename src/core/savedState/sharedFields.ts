import { recordOrEmpty, type StoredRecord } from "./storedRecord";

// For sections that all tabs of a browser change: each tab writes only the fields that were changed in it.

/** The screen that a tab shows. It isn't shared with other tabs, nor with the next run. */
const ofThisRun = "currentRouteParams";

function changedFields(value: unknown, written: unknown): StoredRecord {
  const [now, before] = [recordOrEmpty(value), recordOrEmpty(written)];
  const changed: StoredRecord = {};
  for (const field of new Set([...Object.keys(now), ...Object.keys(before)]))
    if (field !== ofThisRun && now[field] !== before[field]) changed[field] = now[field];
  return changed;
}

export const hasChangedFields = (value: unknown, written: unknown): boolean =>
  Object.keys(changedFields(value, written)).length > 0;

const ownerOf = (account: unknown) => recordOrEmpty(recordOrEmpty(account).userInfo).id;

/** Merges the fields that this tab has changed since it last wrote into what the device holds. */
export function mergeFields(onDevice: unknown, value: unknown, written: unknown): StoredRecord {
  const owner = ownerOf(value);
  if (owner === ownerOf(onDevice))
    return { ...recordOrEmpty(onDevice), ...changedFields(value, written) };
  // Another user has signed in, here or in another tab. Fields of two users must never mix.
  return recordOrEmpty(owner === ownerOf(written) ? onDevice : value);
}
