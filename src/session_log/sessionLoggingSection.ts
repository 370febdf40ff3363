import { createSelector, createSlice, type PayloadAction } from "@reduxjs/toolkit";
import { shallowEqual } from "react-redux";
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
import { type ChosenEntries, openDay, takeEntries } from "./sessionLogDays";
import {
  initialSessionLog,
  type SessionLogClearReason,
  type SessionLogCopyMode,
  type SessionLogDisplayMode,
  type SessionLogSession,
  sortNewestFirst,
  timeOf,
} from "./sessionLoggingState";

const MOST_ENTRIES_A_DAY = 400;

interface ClearedEntries extends ChosenEntries {
  reason?: SessionLogClearReason;
  clearedAt?: string;
}
interface SavedEntries extends ChosenEntries {
  title?: string;
}
interface CopiedLog {
  mode: SessionLogCopyMode;
  sessionId: string;
  timestamp?: string;
}

const now = () => new Date().toISOString();

const section = createSlice({
  name: "sessionLogging",
  initialState: initialSessionLog,
  reducers: {
    logEntry: {
      // Reducers run twice, in the store and on the device: ids and times are decided before, here and below.
      prepare: (entry: NewSessionLogEntry) => ({
        payload: {
          ...entry,
          id: generateEntryId(),
          createdAt: entry.createdAt ?? now(),
        },
      }),
      reducer(
        state,
        { payload }: PayloadAction<NewSessionLogEntry & { id: string; createdAt: string }>,
      ) {
        if (!state.userSettings.enabled) return;
        const { organizationId, ...said } = payload;
        const { createdAt } = said;
        const day = openDay(state, createdAt, organizationId);
        state.activeSessionId = day.id;
        const entry = { ...said, sessionId: day.id };
        if (day.entries.length === 0 || timeOf(day) > timeOf(entry)) day.createdAt = createdAt;
        const index = findInsertIndex(day.entries, createdAt);
        const neighbours = [day.entries[index - 1], day.entries[index]];
        if (neighbours.some((neighbour) => entriesAreDuplicate(neighbour, entry))) return;
        if (day.entries.some(({ id }) => id === entry.id)) return;
        day.entries.splice(index, 0, entry);
        day.entries.splice(0, day.entries.length - MOST_ENTRIES_A_DAY);
      },
    },
    /** Saved sessions are kept. */
    clearEntries: {
      prepare: (cleared: ClearedEntries = {}) => ({ payload: { clearedAt: now(), ...cleared } }),
      reducer(state, { payload }: PayloadAction<ClearedEntries>) {
        takeEntries(state, payload);
        state.lastClearedAt = payload.clearedAt;
        state.lastClearedReason = payload.reason;
      },
    },
    markLogCopied: {
      prepare: (copied: CopiedLog) => ({ payload: { timestamp: now(), ...copied } }),
      reducer(state, { payload }: PayloadAction<CopiedLog>) {
        state.lastCopiedMode = payload.mode;
        state.lastCopiedAt = payload.timestamp;
        state.lastCopiedSessionId = payload.sessionId;
      },
    },
    markClipboardCleared: {
      prepare: () => ({ payload: now() }),
      reducer(state, { payload }: PayloadAction<string>) {
        state.clipboardClearedAt = payload;
      },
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
    startSession: {
      prepare: () => ({ payload: now() }),
      reducer(state, { payload }: PayloadAction<string>) {
        state.activeSessionId = openDay(state, payload, undefined).id;
      },
    },
    endSession(state) {
      delete state.activeSessionId;
    },
    /** Moves these entries, or those of the active day, into a session of their own, which stays until it is deleted. */
    saveCurrentSession: {
      prepare: (saved: SavedEntries = {}) => ({ payload: { ...saved, id: generateEntryId() } }),
      reducer(state, { payload }: PayloadAction<SavedEntries & { id: string }>) {
        const { id, entryIds, sessionId = state.activeSessionId } = payload;
        if (!entryIds && sessionId === undefined) return;
        const taken = takeEntries(state, { entryIds, sessionId });
        const last = taken.entries.at(-1);
        // If the action is repeated, the saved session already contains the entries.
        if (!last || state.archivedSessions.some((session) => session.id === id)) return;
        state.activeSessionId = taken.id;
        const saved = {
          id,
          createdAt: last.createdAt,
          entries: taken.entries.map((entry) => ({ ...entry, sessionId: id })),
          title: payload.title ?? taken.title,
          organizationId: taken.organizationId,
        };
        state.archivedSessions = sortNewestFirst([saved, ...state.archivedSessions]);
      },
    },
    deleteStoredSession(state, { payload }: PayloadAction<string>) {
      state.archivedSessions = state.archivedSessions.filter(({ id }) => id !== payload);
    },
    clearStoredSessions(state) {
      state.archivedSessions = [];
    },
  },
  extraReducers: (builder) =>
    builder
      .addCase(signOut, (state) =>
        state.userSettings.clearOnSignOut
          ? { ...initialSessionLog, lastClearedAt: now(), lastClearedReason: "signOut" }
          : state,
      )
      .addCase(accountDeleted, () => initialSessionLog),
});

export const {
  logEntry,
  clearEntries,
  markLogCopied,
  markClipboardCleared,
  setSessionLoggingEnabled,
  setClearOnSignOutEnabled,
  setSessionLogDisplayMode,
  startSession,
  endSession,
  saveCurrentSession,
  deleteStoredSession,
  clearStoredSessions,
} = section.actions;
export const sessionLoggingReducer = section.reducer;

const noEntries: SessionLogEntry[] = [];

export const selectIsSessionLogRead = (state: RootState) => state.sessionLogging.isRead ?? false;
export const selectSessionLoggingUserSettings = (state: RootState) =>
  state.sessionLogging.userSettings;
export const selectSessionLoggingActiveSessionId = (state: RootState) =>
  state.sessionLogging.activeSessionId;
/** Of the active day. */
export const selectSessionLogEntries = ({ sessionLogging }: RootState): SessionLogEntry[] =>
  sessionLogging.sessions[sessionLogging.activeSessionId ?? ""]?.entries ?? noEntries;
export const selectSessionLogMeta = createSelector(
  (state: RootState) => state.sessionLogging,
  ({
    lastCopiedAt,
    lastCopiedMode,
    lastCopiedSessionId,
    clipboardClearedAt,
    lastClearedAt,
    lastClearedReason,
  }) => ({
    lastCopiedAt,
    lastCopiedMode,
    lastCopiedSessionId,
    clipboardClearedAt,
    lastClearedAt,
    lastClearedReason,
  }),
  { memoizeOptions: { resultEqualityCheck: shallowEqual } },
);

const selectOrganizationId = (state: RootState) => selectCurrentOrganization(state)?.id;
/** Old days without an organization are shown in all of them. */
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

/** Finds a saved session, or a day by its id or by its date in the device's time zone. */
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
      .filter(({ createdAt, sessionId }) =>
        [sessionId, getSessionLogDayKey(createdAt)].includes(id),
      )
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
