import type { Changes, KeyValueStorage } from "#/platform/storage/types";
import { toLogRecords } from "#/session_log/sessionLogRecords";
import { initialSessionLog, type SessionLogSession } from "#/session_log/sessionLoggingSection";
import { folderOf, OWN, type Place } from "./ownSections";
import { migrateState } from "./migrations";
import { PERSIST_KEY, VERSION } from "./savedSections";
import { isRecord, listOrEmpty, parseText, recordOrEmpty, type StoredRecord } from "./storedRecord";

/** Earlier versions kept all logs in one section, whose long parts lay beside it, and unsaved playlists in another. */
const LOG = `${PERSIST_KEY}/sessionLogging`;
const DRAFTS = `${PERSIST_KEY}/playlistDrafts`;

/** A tab of an earlier version may have gone on writing beside this one. */
function joinRecords(own: StoredRecord, former: StoredRecord): StoredRecord {
  const joined = { ...former, ...own };
  if (!Array.isArray(former.entries)) return joined;
  const entries = [...former.entries, ...listOrEmpty(own.entries)].filter(isRecord);
  const byId = new Map(entries.map((entry) => [entry.id ?? entry, entry]));
  const byTime = (one: StoredRecord, other: StoredRecord) =>
    String(one.createdAt).localeCompare(String(other.createdAt));
  return { ...joined, entries: [...byId.values()].sort(byTime) };
}

/** Moves them to their users' own records, in one step. What names no user belongs to who is signed in. */
export async function takeOverFormerLogs(storage: KeyValueStorage, userId: string): Promise<void> {
  const found = await Promise.all([LOG, DRAFTS].map((key) => storage.getStarting(key)));
  if (found.every((texts) => Object.keys(texts).length === 0)) return;
  await storage.update([LOG, DRAFTS, OWN], (texts) => {
    const read = (key: string) => recordOrEmpty(parseText(texts[key]));
    const former = Object.keys(texts).filter((key) => !key.startsWith(OWN));
    const changes: Changes = Object.fromEntries(former.map((key) => [key, null]));
    const put = (key: Place["key"], ownerId: unknown, records: StoredRecord) => {
      const folder = folderOf({ ownerId: String(ownerId ?? userId), key });
      for (const [name, record] of Object.entries(records as Record<string, StoredRecord>)) {
        // Several logs can be the same user's.
        const own = recordOrEmpty(parseText(changes[folder + name] ?? texts[folder + name]));
        changes[folder + name] = JSON.stringify(joinRecords(own, record));
      }
    };
    const names = listOrEmpty(read(`${LOG}.sessions`).entries).map(String);
    const { state, version } = read(LOG);
    const { sessionLogging } = migrateState({ sessionLogging: state }, Number(version ?? VERSION));
    const last: StoredRecord = {
      sessions: Object.fromEntries(names.map((day) => [day, read(`${LOG}.sessions/${day}`)])),
      archivedSessions: read(`${LOG}.archivedSessions`).state,
      others: read(`${LOG}.others`).state,
      ...recordOrEmpty(sessionLogging),
    };
    for (const { ownerId, ...log } of [last, ...listOrEmpty(last.others).filter(isRecord)]) {
      const days = Object.entries(recordOrEmpty(log.sessions)).filter(([, day]) => isRecord(day));
      const sessions = Object.fromEntries(days) as Record<string, SessionLogSession>;
      // A list, or a record by their ids.
      const saved = Object.values(Object(log.archivedSessions)).filter(isRecord) as unknown;
      const archivedSessions = saved as SessionLogSession[];
      const whole = { ...initialSessionLog, ...log, sessions, archivedSessions };
      put("sessionLogging", ownerId, toLogRecords(whole));
    }
    put("playlistDrafts", undefined, recordOrEmpty(read(DRAFTS).state));
    return changes;
  });
}
