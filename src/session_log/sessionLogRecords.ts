import type { SessionLogEntry } from "./sessionLogEntries";
import {
  initialSessionLog,
  type SessionLoggingState,
  type SessionLogSession,
  sortNewestFirst,
} from "./sessionLoggingState";

type Records = Record<string, unknown>;

const DAYS = "days/";
const SAVED = "saved/";
/** Names the record of what the log notes about itself: its active day, and when it was copied and cleared. */
export const NOTE = "notes/log";

/** Gives the log's form on the device: a record for each day, each saved session, the settings and the note. */
export function toLogRecords(log: SessionLoggingState): Records {
  const { userSettings: settings, sessions, archivedSessions, isRead: _isRead, ...note } = log;
  const records: Records = settings === initialSessionLog.userSettings ? {} : { settings };
  // A sign-out that deletes the log leaves nothing on the device.
  const isNoted = Object.values(note).some(Boolean) && note.lastClearedReason !== "signOut";
  if (isNoted) records[NOTE] = note;
  for (const [id, day] of Object.entries(sessions))
    if (day.entries?.length > 0) records[DAYS + id] = day;
  for (const session of archivedSessions) records[SAVED + session.id] = session;
  return records;
}

/** Damaged entries would break the screens, so they are left out. */
const isWhole = (entry: SessionLogEntry | null) => Date.parse(entry?.createdAt ?? "") > 0;

export function fromLogRecords({
  settings,
  [NOTE]: note,
  ...records
}: Records): SessionLoggingState {
  const sessionsOf = (start: string) =>
    Object.entries(records as Record<string, SessionLogSession>)
      .filter(([name, session]) => name.startsWith(start) && Array.isArray(session.entries))
      .map(([name, session]) => {
        const isSound = session.entries.every(isWhole);
        const sound = isSound ? session : { ...session, entries: session.entries.filter(isWhole) };
        return [name.slice(start.length), sound] as const;
      });
  const { userSettings } = initialSessionLog;
  return {
    ...initialSessionLog,
    ...(note as object | undefined),
    userSettings: settings ? { ...userSettings, ...settings } : userSettings,
    sessions: Object.fromEntries(sessionsOf(DAYS)),
    archivedSessions: sortNewestFirst(sessionsOf(SAVED).map(([, session]) => session)),
  };
}
