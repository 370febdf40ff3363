import { recordOrEmpty, type StoredRecord } from "./storedRecord";

/** Every record's key begins with it, in every version of the app. */
export const PERSIST_KEY = "lumaro.state";
export const VERSION = 29;

/** These begin anew at every start, or lie in records of their users. */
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
/** These hold sections in place of being one. */
const groups = ["entities", "sound"];
/** Big and independent entries, each saved by itself: a new language does not write the others again. */
const savedByEntry = ["entities.languages", "entities.appTexts", "entities.translations"];

/** What the user chose on this device, field by field: each tab of a browser writes only what was changed in it. */
const savedByField = ["settings", "personalization", "account"];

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
