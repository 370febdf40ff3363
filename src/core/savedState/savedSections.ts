import { isRecord, recordOrEmpty, type StoredRecord } from "./storedRecord";

/** Every record's key begins with it, in every version of the app. */
export const PERSIST_KEY = "lumaro.state";
export const VERSION = 29;

/** These begin anew at every start, or lie in records of their users. */
const unsaved = [
  "sessionLogging",
  "playlistDrafts",
  "modelLoading",
  "ui",
  "accessibility",
  "popup",
  "auth",
  "snackbar",
  "liveTranslate",
];
export const isSavedKey = (key: string): boolean => !unsaved.includes(key);
/** These hold sections in place of being one. */
const groups = ["entities", "sound"];
/** Big and independent entries, each saved by itself: a new language does not write the others again. */
const savedByEntry = ["entities.languages", "entities.appTexts", "entities.translations"];

/** What the user chose on this device, field by field: each tab of a browser writes only what was changed in it. */
const savedByField = ["settings", "personalization", "account"];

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

export interface SavedSection {
  /** "settings", "entities.translations" */
  name: string;
  group?: string;
  key: string;
  isSavedByEntry: boolean;
  isSavedByField: boolean;
  /** The backend has it as well. */
  isContent: boolean;
  initial: unknown;
}

export function findSavedSections(initialState: object): SavedSection[] {
  const state = initialState as StoredRecord;
  return Object.keys(state)
    .filter(isSavedKey)
    .flatMap((top) => {
      const inside = groups.includes(top) ? Object.keys(recordOrEmpty(state[top])) : [undefined];
      return inside.map((inner): SavedSection => {
        const name = inner ? `${top}.${inner}` : top;
        return {
          name,
          group: inner && top,
          key: inner ?? top,
          isSavedByEntry: savedByEntry.includes(name),
          isSavedByField: savedByField.includes(name),
          isContent: top === "entities",
          initial: inner ? recordOrEmpty(state[top])[inner] : state[top],
        };
      });
    });
}

export const PHRASES = `${PERSIST_KEY}/entities.translations`;

export const recordKey = ({ name }: SavedSection) => `${PERSIST_KEY}/${name}`;
export const entryKey = (section: SavedSection, entry: string) => `${recordKey(section)}/${entry}`;

export function readSection(state: StoredRecord, { group, key }: SavedSection): unknown {
  return recordOrEmpty(group ? state[group] : state)[key];
}

export function placeSection(
  state: StoredRecord,
  { group, key }: SavedSection,
  value: unknown,
): StoredRecord {
  return group
    ? { ...state, [group]: { ...recordOrEmpty(state[group]), [key]: value } }
    : { ...state, [key]: value };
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
