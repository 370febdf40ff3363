import type { UnknownAction } from "@reduxjs/toolkit";
import type { Changes } from "#/platform/storage/types";
import { fromLogRecords, toLogRecords } from "#/session_log/sessionLogRecords";
import { sessionLoggingReducer } from "#/session_log/sessionLoggingSection";
import type { SavedTexts } from "../savedState/savedTexts";
import { isRecord, parseText, type StoredRecord } from "../savedState/storedRecord";

/** Each user's log has a folder, with a record for each day, each saved session, the settings and the log's note. */
export const folderOf = (ownerId: string) =>
  `lumaro.users/${encodeURIComponent(ownerId)}/sessionLogging/`;

/** The log's records by name. Damaged ones are left out. */
export function parseRecords(ownerId: string, texts: SavedTexts): StoredRecord {
  const folder = folderOf(ownerId);
  const records: StoredRecord = {};
  for (const [key, text] of Object.entries(texts)) {
    const record = key.startsWith(folder) ? parseText(text) : undefined;
    // Else the store would freeze it at the first change, entry by entry.
    if (isRecord(record)) records[key.slice(folder.length)] = Object.freeze(record);
  }
  return records;
}

/** Applies actions to the log as it lies on the device. Gives its new records, and what to write or remove. */
export function changeRecords(
  ownerId: string,
  actions: UnknownAction[],
  texts: SavedTexts,
): { records: StoredRecord; changes: Changes } {
  const folder = folderOf(ownerId);
  const before = fromLogRecords(parseRecords(ownerId, texts));
  const after = actions.reduce(sessionLoggingReducer, before);
  const records = toLogRecords(after);
  if (after === before) return { records, changes: {} };
  const changes: Changes = {};
  for (const key of Object.keys(texts)) if (key.startsWith(folder)) changes[key] = null;
  for (const [name, record] of Object.entries(records)) {
    const text = JSON.stringify(record);
    if (text === texts[folder + name]) delete changes[folder + name];
    else changes[folder + name] = text;
  }
  return { records, changes };
}
