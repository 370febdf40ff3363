import type { Reducer, UnknownAction } from "@reduxjs/toolkit";
import type { Changes } from "#/platform/storage/types";
import { fromLogRecords, toLogRecords } from "#/session_log/sessionLogRecords";
import { sessionLoggingReducer } from "#/session_log/sessionLoggingSection";
import type { SavedTexts } from "../savedState/savedTexts";
import { isRecord, parseText, type StoredRecord } from "../savedState/storedRecord";

/**
 * What users make. On the device it lies in records of its own, in a folder for each user. Actions that are still to be
 * done can lie there, too, so what they carry keeps its form.
 */
interface OwnSection<State = object> {
  key: "sessionLogging";
  reducer: Reducer<State, UnknownAction>;
  toRecords(state: State): StoredRecord;
  /** Also of some records only. */
  fromRecords(records: StoredRecord): State;
}

const section = <State>(own: OwnSection<State>) => own as unknown as OwnSection;

export const ownSections = [
  section({
    key: "sessionLogging",
    reducer: sessionLoggingReducer,
    toRecords: toLogRecords,
    fromRecords: fromLogRecords,
  }),
];

export interface Place {
  ownerId: string;
  key: OwnSection["key"];
}

export const sectionOf = ({ key }: Place) => ownSections.find((own) => own.key === key)!;
/** Begins the keys of all users' records. */
export const OWN = "lumaro.users/";
export const folderOf = ({ ownerId, key }: Place) => `${OWN}${encodeURIComponent(ownerId)}/${key}/`;

/** A damaged record costs no more than itself: the next one takes its place. */
export function parseRecords(place: Place, texts: [key: string, text: string][]): StoredRecord {
  const records: StoredRecord = {};
  for (const [key, text] of texts) {
    const value = parseText(text);
    // The store walks through what is not frozen at the first change.
    if (isRecord(value)) records[key.slice(folderOf(place).length)] = Object.freeze(value);
  }
  return records;
}

/** What the actions make of the records that they concern, given the texts that the device holds: and how to get there. */
export function changeRecords(
  place: Place,
  actions: UnknownAction[],
  texts: SavedTexts,
): { records: StoredRecord; changes: Changes } {
  const { reducer, toRecords, fromRecords } = sectionOf(place);
  const folder = folderOf(place);
  const own = Object.entries(texts).filter(([key]) => key.startsWith(folder));
  const before = fromRecords(parseRecords(place, own));
  const after = actions.reduce(reducer, before);
  const records = toRecords(after);
  if (after === before) return { records, changes: {} };
  const changes: Changes = Object.fromEntries(own.map(([key]) => [key, null]));
  for (const [name, record] of Object.entries(records))
    changes[folder + name] = JSON.stringify(record);
  for (const [key, text] of own) if (changes[key] === text) delete changes[key];
  return { records, changes };
}
