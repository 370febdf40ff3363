import { recordOrEmpty, type StoredRecord } from "./storedRecord";

// What the tabs of a browser share: each writes only the fields that were changed in it.

/** Where the user is belongs to the run, and may hold the address of whoever signed in here last. */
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

/** What the device is to hold, given what it holds and what has changed here since that was last written. */
export function mergeFields(onDevice: unknown, value: unknown, written: unknown): StoredRecord {
  const owner = ownerOf(value);
  if (owner === ownerOf(onDevice))
    return { ...recordOrEmpty(onDevice), ...changedFields(value, written) };
  // Nothing of one user stays for the next, who may have signed in here or in another tab.
  return recordOrEmpty(owner === ownerOf(written) ? onDevice : value);
}
