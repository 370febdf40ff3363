import { getSessionLogDayKey } from "#/session_log/sessionLogEntries";
import {
  isRecord,
  listOrEmpty,
  recordOrEmpty,
  type StoredRecord,
} from "../savedState/storedRecord";

const NEVER = "1970-01-01T00:00:00.000Z";

function timeOf(record: StoredRecord): number | undefined {
  const { createdAt } = record;
  if (!createdAt) return undefined;
  const time = new Date(createdAt as string | number).getTime();
  return Number.isNaN(time) ? undefined : time;
}

const entriesOf = (session: StoredRecord) => listOrEmpty(session.entries).filter(isRecord);

/** Saved and archived sessions in one list, newest first, each dated by its last entry. */
function joinArchive(log: StoredRecord, savedIds: string[]): StoredRecord[] {
  const archived = recordOrEmpty(log.archivedSessions);
  const sessions = recordOrEmpty(log.sessions);
  const list = Array.isArray(log.archivedSessions) ? log.archivedSessions : Object.values(archived);
  const byId = new Map<unknown, StoredRecord>();
  for (const session of [...list, ...savedIds.map((id) => archived[id] ?? sessions[id])]) {
    if (isRecord(session) && session.id) byId.set(session.id, session);
  }
  return [...byId.values()]
    .map((session): StoredRecord => {
      const times = entriesOf(session).flatMap((entry) => timeOf(entry) ?? []);
      const latest =
        times.length > 0
          ? new Date(times.reduce((a, b) => Math.max(a, b))).toISOString()
          : undefined;
      return {
        ...session,
        entries: listOrEmpty(session.entries),
        createdAt: latest ?? session.createdAt ?? NEVER,
      };
    })
    .sort((a, b) => (timeOf(b) ?? 0) - (timeOf(a) ?? 0));
}

/** One session a day, from the entries made that day. */
function groupByDay(sessions: StoredRecord[]): Record<string, StoredRecord> {
  const titles = new Map<string, unknown>();
  const days = new Map<string, { time: number; entry: StoredRecord }[]>();
  for (const session of sessions) {
    const sessionTime = timeOf(session);
    if (session.title && sessionTime !== undefined) {
      const day = getSessionLogDayKey(sessionTime);
      if (!titles.has(day)) titles.set(day, session.title);
    }
    for (const entry of entriesOf(session)) {
      const time = timeOf(entry);
      if (time === undefined) continue;
      const day = getSessionLogDayKey(time);
      const group = days.get(day) ?? [];
      group.push({ time, entry });
      days.set(day, group);
    }
  }
  return Object.fromEntries(
    [...days].map(([day, group]) => {
      const entries = group.sort((a, b) => a.time - b.time);
      const createdAt = new Date(entries[0]!.time).toISOString();
      return [
        day,
        {
          id: day,
          createdAt,
          entries: entries.map(({ entry }) => ({ ...entry, sessionId: day })),
          title: titles.get(day),
        },
      ];
    }),
  );
}

/** The day that holds what the active session ended with. */
function findActiveDay(
  activeId: unknown,
  former: StoredRecord,
  days: Record<string, StoredRecord>,
): string | null {
  if (String(activeId) in days) return String(activeId);
  const session = recordOrEmpty(former[String(activeId)]);
  const last = recordOrEmpty(listOrEmpty(session.entries).at(-1));
  const time = timeOf(last.createdAt ? last : session);
  const day = time === undefined ? "" : getSessionLogDayKey(time);
  return day in days ? day : null;
}

/** From single sessions, saved by id, to one session a day and one list of archived ones. */
export function reshapeSessionLoggingArchive(state: StoredRecord): StoredRecord {
  if (!isRecord(state.sessionLogging)) return state;
  const { savedSessionIds, ...log } = state.sessionLogging;
  const savedIds = listOrEmpty(savedSessionIds).map(String);
  const remaining = Object.fromEntries(
    Object.entries(recordOrEmpty(log.sessions)).filter(([id]) => !savedIds.includes(id)),
  );
  const sessions = groupByDay(Object.values(remaining).filter(isRecord));
  return {
    ...state,
    sessionLogging: {
      ...log,
      sessions,
      archivedSessions: joinArchive(state.sessionLogging, savedIds),
      activeSessionId: findActiveDay(log.activeSessionId, remaining, sessions),
    },
  };
}
