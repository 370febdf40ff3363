import type { Changes, KeyValueStorage } from "#/platform/storage/types";
import { toLogRecords } from "#/session_log/sessionLogRecords";
import { initialSessionLog, type SessionLoggingState } from "#/session_log/sessionLoggingState";
import { folderOf } from "../savedLog/logOnDevice";
import { PERSIST_KEY } from "../savedState/savedSections";
import {
  isRecord,
  listOrEmpty,
  parseText,
  recordOrEmpty,
  type StoredRecord,
} from "../savedState/storedRecord";
import { migrateState } from "./migrations";

/** Where `takeOverFormerState` puts the log of an earlier version, which kept one for all users. */
const LOG = `${PERSIST_KEY}/sessionLogging`;

/** Gives the records that the log consists of today. */
function readFormerLog(text: string | undefined): StoredRecord {
  const { state, version } = recordOrEmpty(parseText(text));
  const { sessionLogging } = migrateState({ sessionLogging: state }, Number(version));
  const log = recordOrEmpty(sessionLogging);
  const days = Object.entries(recordOrEmpty(log.sessions)).filter(([, day]) => isRecord(day));
  return toLogRecords({
    ...initialSessionLog,
    ...log,
    sessions: Object.fromEntries(days),
    // A list, or a record by their ids.
    archivedSessions: Object.values(Object(log.archivedSessions)).filter(isRecord),
  } as unknown as SessionLoggingState);
}

/** A browser tab of the earlier version may have gone on writing beside this one: then a day is in both. */
function joinRecords(own: StoredRecord, former: StoredRecord): StoredRecord {
  const joined = { ...former, ...own };
  if (!Array.isArray(former.entries)) return joined;
  const entries = [...former.entries, ...listOrEmpty(own.entries)].filter(isRecord);
  const byId = new Map(entries.map((entry) => [entry.id ?? entry, entry]));
  const byTime = (one: StoredRecord, other: StoredRecord) =>
    String(one.createdAt).localeCompare(String(other.createdAt));
  return { ...joined, entries: [...byId.values()].sort(byTime) };
}

/** Moves the log of an earlier version to the records of the user who is signed in, in one step. */
export async function takeOverFormerLogs(storage: KeyValueStorage, ownerId: string): Promise<void> {
  if ((await storage.getItem(LOG)) === null) return;
  const folder = folderOf(ownerId);
  await storage.update([LOG, folder], (texts) => {
    const changes: Changes = { [LOG]: null };
    for (const [name, former] of Object.entries(readFormerLog(texts[LOG]))) {
      const own = recordOrEmpty(parseText(texts[folder + name]));
      if (isRecord(former)) changes[folder + name] = JSON.stringify(joinRecords(own, former));
    }
    return changes;
  });
}
