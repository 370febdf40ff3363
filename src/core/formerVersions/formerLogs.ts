import type { Changes, KeyValueStorage } from "#/platform/storage/types";
import { toLogRecords } from "#/session_log/sessionLogRecords";
import { initialSessionLog, type SessionLoggingState } from "#/session_log/sessionLoggingSection";
import { folderOf, OWN } from "../ownRecords/ownSections";
import { PERSIST_KEY, VERSION } from "../savedState/savedSections";
import type { SavedTexts } from "../savedState/savedTexts";
import {
  isRecord,
  listOrEmpty,
  parseText,
  recordOrEmpty,
  type StoredRecord,
} from "../savedState/storedRecord";
import { migrateState } from "./migrations";

/** Earlier versions kept all logs in one section, whose long parts lay beside it. */
const LOG = `${PERSIST_KEY}/sessionLogging`;

const read = (texts: SavedTexts, key: string) => recordOrEmpty(parseText(texts[key]));

/** Everybody's, each with its owner where that is known. */
function readFormerLogs(texts: SavedTexts): StoredRecord[] {
  const days = listOrEmpty(read(texts, `${LOG}.sessions`).entries).map(String);
  const { state, version } = read(texts, LOG);
  const { sessionLogging } = migrateState({ sessionLogging: state }, Number(version ?? VERSION));
  const last: StoredRecord = {
    sessions: Object.fromEntries(days.map((day) => [day, read(texts, `${LOG}.sessions/${day}`)])),
    archivedSessions: read(texts, `${LOG}.archivedSessions`).state,
    others: read(texts, `${LOG}.others`).state,
    ...recordOrEmpty(sessionLogging),
  };
  return [last, ...listOrEmpty(last.others).filter(isRecord)];
}

function toRecords(log: StoredRecord): StoredRecord {
  const days = Object.entries(recordOrEmpty(log.sessions)).filter(([, day]) => isRecord(day));
  // A list, or a record by their ids.
  const archivedSessions = Object.values(Object(log.archivedSessions)).filter(isRecord);
  const whole = { ...initialSessionLog, ...log, sessions: Object.fromEntries(days) };
  return toLogRecords({ ...whole, archivedSessions } as unknown as SessionLoggingState);
}

/** Several logs can be the same user's, and a tab of an earlier version may have gone on writing beside this one. */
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
  if (Object.keys(await storage.getStarting(LOG)).length === 0) return;
  await storage.update([LOG, OWN], (texts) => {
    const former = Object.keys(texts).filter((key) => !key.startsWith(OWN));
    const changes: Changes = Object.fromEntries(former.map((key) => [key, null]));
    for (const log of readFormerLogs(texts)) {
      const ownerId = String(log.ownerId ?? userId);
      const folder = folderOf({ ownerId, key: "sessionLogging" });
      for (const [name, record] of Object.entries(toRecords(log))) {
        if (!isRecord(record)) continue;
        const own = recordOrEmpty(parseText(changes[folder + name] ?? texts[folder + name]));
        changes[folder + name] = JSON.stringify(joinRecords(own, record));
      }
    }
    return changes;
  });
}
