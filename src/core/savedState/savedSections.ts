import { recordOrEmpty, type StoredRecord } from "./storedRecord";

/** Begins the keys of all saved sections. It never changes, or updates would lose them. */
export const PERSIST_KEY = "lumaro.state";
export const VERSION = 29;

/** Not saved here: they begin anew at every start. Session logs lie in records of their own (`keepSessionLog`). */
const unsaved = [
  "sessionLogging",
  "modelLoading",
  "ui",
  "accessibility",
  "popup",
  "auth",
  "snackbar",
  "liveTranslate",
];
export const isSavedKey = (key: string): boolean => !unsaved.includes(key);
/** Parts of the state that hold several sections. */
const groups = ["entities", "sound"];
/**
 * Sections with an entry for each language. Each entry is a record, so that a new language doesn't write all others.
 */
const savedByEntry = ["entities.languages", "entities.appTexts", "entities.translations"];

/** Sections that all tabs of a browser change. Each tab writes only the fields that were changed in it. */
const savedByField = ["settings", "personalization", "account"];

export interface SavedSection {
  /** "settings", "entities.translations" */
  name: string;
  group?: string;
  key: string;
  isSavedByEntry: boolean;
  isSavedByField: boolean;
  /** It can be fetched from the backend again. */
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

export function readSection(state: object, { group, key }: SavedSection): unknown {
  return recordOrEmpty(group ? (state as StoredRecord)[group] : state)[key];
}

export function placeSection<State extends object>(
  state: State,
  { group, key }: SavedSection,
  value: unknown,
): State {
  return group
    ? { ...state, [group]: { ...recordOrEmpty((state as StoredRecord)[group]), [key]: value } }
    : { ...state, [key]: value };
}
