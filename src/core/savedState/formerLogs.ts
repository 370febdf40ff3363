import type { Changes, KeyValueStorage } from "#/platform/storage/types";
import { toLogRecords } from "#/session_log/sessionLogRecords";
import { initialSessionLog, type SessionLogSession } from "#/session_log/sessionLoggingSection";
import { folderOf, type Place } from "./ownSections";
import { PERSIST_KEY } from "./savedSections";
import { isRecord, listOrEmpty, recordOrEmpty, type StoredRecord } from "./storedRecord";

/** Earlier versions kept all logs in one section, whose long parts lay beside it, and unsaved playlists in another. */
const LOG = `${PERSIST_KEY}/sessionLogging`;
const DRAFTS = `${PERSIST_KEY}/playlistDrafts`;

/** Moves them to their users' own records, in one step. What names no user belongs to who is signed in. */
export async function takeOverFormerLogs(storage: KeyValueStorage, userId: string): Promise<void> {
  const found = await Promise.all([LOG, DRAFTS].map((key) => storage.getStarting(key)));
  if (found.every((texts) => Object.keys(texts).length === 0)) return;
  await storage.update([LOG, DRAFTS], (texts) => {
    const read = (key: string): StoredRecord => {
      try {
        return recordOrEmpty(JSON.parse(texts[key] ?? ""));
      } catch {
        return {};
      }
    };
    const changes: Changes = Object.fromEntries(Object.keys(texts).map((key) => [key, null]));
    const put = (key: Place["key"], ownerId: unknown, records: StoredRecord) => {
      const folder = folderOf({ ownerId: String(ownerId ?? userId), key });
      for (const [name, record] of Object.entries(records))
        changes[folder + name] = JSON.stringify(record);
    };
    const days = listOrEmpty(read(`${LOG}.sessions`).entries).map(String);
    const last: StoredRecord = {
      sessions: Object.fromEntries(days.map((day) => [day, read(`${LOG}.sessions/${day}`)])),
      archivedSessions: read(`${LOG}.archivedSessions`).state,
      others: read(`${LOG}.others`).state,
      ...recordOrEmpty(read(LOG).state),
    };
    for (const { ownerId, ...log } of [last, ...listOrEmpty(last.others).filter(isRecord)]) {
      const sessions = recordOrEmpty(log.sessions) as Record<string, SessionLogSession>;
      const archivedSessions = listOrEmpty(log.archivedSessions) as SessionLogSession[];
      const whole = { ...initialSessionLog, ...log, sessions, archivedSessions };
      put("sessionLogging", ownerId, toLogRecords(whole));
    }
    put("playlistDrafts", undefined, recordOrEmpty(read(DRAFTS).state));
    return changes;
  });
}
