import type { Organization } from "#/services/records";
import type { SessionLogEntry } from "./sessionLogEntries";

export type SessionLogDisplayMode = "myLanguage" | "bothLanguages";
export type SessionLogCopyMode = "bilingual" | "hcpOnly" | "patientOnly";
export type SessionLogClearReason = "manual" | "signOut";

interface SessionLoggingUserSettings {
  enabled: boolean;
  clearOnSignOut: boolean;
  displayMode: SessionLogDisplayMode;
}

export interface SessionLogSession {
  /** The day's key, with its organization; a made-up id for a saved session. */
  id: string;
  /** Of the first entry; of the last one when the session was saved. */
  createdAt: string;
  /** By time. */
  entries: SessionLogEntry[];
  /** Mostly none: the time names a session, in the language in which it is looked at. */
  title?: string;
  /** Each organization that the user works for has a log of its own. */
  organizationId?: Organization["id"];
}

/** What the log notes about itself. */
interface SessionLogNote {
  /** The day that last received an entry, or was last saved. */
  activeSessionId?: string;
  lastClearedAt?: string;
  lastClearedReason?: SessionLogClearReason;
  lastCopiedAt?: string;
  lastCopiedMode?: SessionLogCopyMode;
  /** A day or a saved session. */
  lastCopiedSessionId?: string;
  clipboardClearedAt?: string;
}

/** The log of the user who is signed in. `sessionLogRecords` gives its form on the device. */
export interface SessionLoggingState extends SessionLogNote {
  /** By their ids. A day that was emptied stays. */
  sessions: Record<string, SessionLogSession>;
  /** Saved by the user, newest first. */
  archivedSessions: SessionLogSession[];
  userSettings: SessionLoggingUserSettings;
  /** Until then the log only looks empty: it hasn't been read from the device yet. */
  isRead?: boolean;
}

export const initialSessionLog: SessionLoggingState = {
  sessions: {},
  archivedSessions: [],
  userSettings: { enabled: true, clearOnSignOut: false, displayMode: "myLanguage" },
};

export const timeOf = ({ createdAt }: { createdAt: string }) => new Date(createdAt).getTime() || 0;
export const sortNewestFirst = (sessions: SessionLogSession[]) =>
  sessions.sort((one, other) => timeOf(other) - timeOf(one));
