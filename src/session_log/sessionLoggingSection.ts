import { createSelector, createSlice, type PayloadAction } from "@reduxjs/toolkit";
import type { RootState } from "#/state/RootState";
import { selectCurrentOrganization } from "#/organization/accountSection";
import type { Organization } from "#/services/records";
import { accountDeleted, signOut } from "#/state/signOut";
import {
  entriesAreDuplicate,
  findInsertIndex,
  generateEntryId,
  getSessionLogDayKey,
  type NewSessionLogEntry,
  type SessionLogEntry,
} from "./sessionLogEntries";

export type SessionLogDisplayMode = "myLanguage" | "bothLanguages";
export type SessionLogCopyMode = "bilingual" | "hcpOnly" | "patientOnly";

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
  /** From an earlier version. Others are named by their time, in the language in which they are looked at. */
  title?: string;
  /** Whoever works for several organizations has a log in each, and sees only that one. */
  organizationId?: Organization["id"];
}

/** Of the user who is signed in. On the device it is `sessionLogRecords`. */
export interface SessionLoggingState {
  /** By their ids. A day that was emptied stays. */
  sessions: Record<string, SessionLogSession>;
  /** Saved by the user, newest first. */
  archivedSessions: SessionLogSession[];
  userSettings: SessionLoggingUserSettings;
  /** False while it may look empty only because the device hasn't been asked yet. */
  isRead?: boolean;
}

const MOST_ENTRIES_A_DAY = 400;

export const initialSessionLog: SessionLoggingState = {
  sessions: {},
  archivedSessions: [],
  userSettings: { enabled: true, clearOnSignOut: false, displayMode: "myLanguage" },
};

const timeOf = ({ createdAt }: { createdAt: string }) => new Date(createdAt).getTime() || 0;
export const sortNewestFirst = (sessions: SessionLogSession[]) =>
  sessions.sort((one, other) => timeOf(other) - timeOf(one));

/** Each organization has a day of its own. */
function openDay(
  { sessions }: SessionLoggingState,
  createdAt: string,
  organizationId: Organization["id"] | undefined,
): SessionLogSession {
  const key = getSessionLogDayKey(createdAt);
  const id = organizationId === undefined ? key : `${key}.${organizationId}`;
  return (sessions[id] ??= { id, createdAt, entries: [], organizationId });
}

interface TakenEntries extends Pick<SessionLogSession, "title" | "organizationId"> {
  /** By time. */
  entries: SessionLogEntry[];
}

/**
 * Takes entries out of the days that hold them, or all. What stands under one heading can lie in several: a day begins
 * elsewhere in another time zone, and each organization has its own.
 */
function takeEntries(state: SessionLoggingState, entryIds: string[]): TakenEntries {
  const ids = new Set(entryIds);
  const isTaken = ({ id }: SessionLogEntry) => ids.has(id);
  const taken: TakenEntries = { entries: [] };
  for (const day of Object.values(state.sessions)) {
    if (!day.entries.some(isTaken)) continue;
    taken.entries.push(...day.entries.filter(isTaken));
    taken.organizationId ??= day.organizationId;
    taken.title ??= day.title;
    day.entries = day.entries.filter((entry) => !isTaken(entry));
    if (day.entries.length === 0) delete day.title;
  }
  taken.entries.sort((one, other) => timeOf(one) - timeOf(other));
  return taken;
}

const section = createSlice({
  name: "sessionLogging",
  initialState: initialSessionLog,
  reducers: {
    logEntry: {
      // Each change is made twice, in the store and on the device: what both need alike is decided before.
      prepare: (entry: NewSessionLogEntry) => ({
        payload: {
          ...entry,
          id: generateEntryId(),
          createdAt: entry.createdAt ?? new Date().toISOString(),
        },
      }),
      reducer(
        state,
        { payload }: PayloadAction<NewSessionLogEntry & { id: string; createdAt: string }>,
      ) {
        if (!state.userSettings.enabled) return;
        const { organizationId, ...entry } = payload;
        const { createdAt } = entry;
        const day = openDay(state, createdAt, organizationId);
        if (day.entries.length === 0 || timeOf(day) > timeOf(entry)) day.createdAt = createdAt;
        const index = findInsertIndex(day.entries, createdAt);
        const neighbours = [day.entries[index - 1], day.entries[index]];
        if (neighbours.some((neighbour) => entriesAreDuplicate(neighbour, entry))) return;
        if (day.entries.some(({ id }) => id === entry.id)) return;
        day.entries.splice(index, 0, entry);
        day.entries.splice(0, day.entries.length - MOST_ENTRIES_A_DAY);
      },
    },
    /** What the user saved stays. */
    clearEntries(state, { payload }: PayloadAction<{ entryIds: string[] }>) {
      takeEntries(state, payload.entryIds);
    },
    setSessionLoggingEnabled(state, { payload }: PayloadAction<boolean>) {
      state.userSettings.enabled = payload;
    },
    setClearOnSignOutEnabled(state, { payload }: PayloadAction<boolean>) {
      state.userSettings.clearOnSignOut = payload;
    },
    setSessionLogDisplayMode(state, { payload }: PayloadAction<SessionLogDisplayMode>) {
      state.userSettings.displayMode = payload;
    },
    /** Moves these entries into a session of their own, which stays until it is deleted. */
    saveCurrentSession: {
      prepare: ({ entryIds }: { entryIds: string[] }) => ({
        payload: { entryIds, id: generateEntryId() },
      }),
      reducer(state, { payload }: PayloadAction<{ id: string; entryIds: string[] }>) {
        const { id, entryIds } = payload;
        const { entries, organizationId, title } = takeEntries(state, entryIds);
        const last = entries.at(-1);
        // What has been saved before has all of them.
        if (!last || state.archivedSessions.some((session) => session.id === id)) return;
        const saved = { id, createdAt: last.createdAt, entries, title, organizationId };
        state.archivedSessions = sortNewestFirst([saved, ...state.archivedSessions]);
      },
    },
    deleteStoredSession(state, { payload }: PayloadAction<string>) {
      state.archivedSessions = state.archivedSessions.filter(({ id }) => id !== payload);
    },
  },
  extraReducers: (builder) =>
    builder
      .addCase(signOut, (state) => (state.userSettings.clearOnSignOut ? initialSessionLog : state))
      .addCase(accountDeleted, () => initialSessionLog),
});

export const {
  logEntry,
  clearEntries,
  setSessionLoggingEnabled,
  setClearOnSignOutEnabled,
  setSessionLogDisplayMode,
  saveCurrentSession,
  deleteStoredSession,
} = section.actions;
export const sessionLoggingReducer = section.reducer;

const noEntries: SessionLogEntry[] = [];

export const selectIsSessionLogRead = (state: RootState) => state.sessionLogging.isRead ?? false;
export const selectSessionLoggingUserSettings = (state: RootState) =>
  state.sessionLogging.userSettings;

const selectOrganizationId = (state: RootState) => selectCurrentOrganization(state)?.id;
/** Days from before organizations were told apart are shown in each. */
const isOf = (organizationId: Organization["id"] | undefined) => (session: SessionLogSession) =>
  session.organizationId === undefined || session.organizationId === organizationId;

const selectDays = createSelector(
  [(state: RootState) => state.sessionLogging.sessions, selectOrganizationId],
  (sessions, organizationId) => Object.values(sessions).filter(isOf(organizationId)),
);
export const selectSessionLoggingStoredSessions = createSelector(
  [(state: RootState) => state.sessionLogging.archivedSessions, selectOrganizationId],
  (sessions, organizationId) => sessions.filter(isOf(organizationId)),
);

/** Of every day. */
export const selectSessionLogEntriesForActiveSessions = createSelector(selectDays, (days) =>
  days.flatMap(({ entries }) => entries),
);

/** A saved session, or what was said on a day as the device's calendar has it now. */
export const selectSessionLoggingSessionById = createSelector(
  [
    selectSessionLoggingStoredSessions,
    selectSessionLogEntriesForActiveSessions,
    (_state: RootState, id: string | undefined) => id,
  ],
  (saved, entries, id): SessionLogSession | undefined => {
    const found = saved.find((session) => session.id === id);
    if (found || id === undefined) return found;
    const ofDay = entries
      .filter(({ createdAt }) => getSessionLogDayKey(createdAt) === id)
      .sort((one, other) => timeOf(one) - timeOf(other));
    return ofDay[0] && { id, createdAt: ofDay[0].createdAt, entries: ofDay };
  },
);
export const selectSessionLogEntriesBySessionId = (state: RootState, id: string | undefined) =>
  selectSessionLoggingSessionById(state, id)?.entries ?? noEntries;

/** Whether the user sees anything that can be deleted. */
export const selectHasSessionLogEntries = (state: RootState): boolean =>
  selectDays(state).some(({ entries }) => entries.length > 0);

declare module "#/state/RootState" {
  interface RootState {
    sessionLogging: ReturnType<typeof sessionLoggingReducer>;
  }
}
