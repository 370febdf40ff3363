import { createSelector, createSlice, type PayloadAction } from "@reduxjs/toolkit";
import type { RootState } from "#/core/store";
import { selectCurrentOrganization, setUserInfo } from "#/organization/accountSection";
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
export type SessionLogClearReason = "manual" | "signOut";

export interface SessionLoggingUserSettings {
  enabled: boolean;
  clearOnSignOut: boolean;
  displayMode: SessionLogDisplayMode;
}

export interface SessionLogSession {
  /** The day's key, or a made-up id for a saved session. */
  id: string;
  /** Of the first entry; of the last one when the session was saved. */
  createdAt: string;
  /** By time. */
  entries: SessionLogEntry[];
  title?: string;
  /** Whoever works for several organizations has a log in each, and sees only that one. */
  organizationId?: Organization["id"];
}

export interface SessionLoggingState {
  /** By day key. A day that was emptied stays. */
  sessions: Record<string, SessionLogSession>;
  /** Saved by the user, newest first. */
  archivedSessions: SessionLogSession[];
  userSettings: SessionLoggingUserSettings;
  /** The day that last received an entry. */
  activeSessionId?: string;
  lastClearedAt?: string;
  lastClearedReason?: SessionLogClearReason;
  lastCopiedAt?: string;
  lastCopiedMode?: SessionLogCopyMode;
  lastCopiedSessionId?: string;
  clipboardClearedAt?: string;
  /** Whose log it is. It outlives a sign-out, but the next user never sees it. */
  ownerId?: string;
  /** The logs of those who used this device before, the last one first: each finds their own when they return. */
  others?: Omit<SessionLoggingState, "others">[];
}

const MOST_ENTRIES_A_DAY = 400;
/** All of them are read at every start. */
const MOST_OTHERS = 5;

const createDefaultUserSettings = (): SessionLoggingUserSettings => ({
  enabled: true,
  clearOnSignOut: false,
  displayMode: "myLanguage",
});

const initialState: SessionLoggingState = {
  sessions: {},
  archivedSessions: [],
  userSettings: createDefaultUserSettings(),
};

const now = () => new Date().toISOString();
const timeOf = ({ createdAt }: { createdAt: string }) => new Date(createdAt).getTime() || 0;
const emptyDay = (id: string, createdAt = now()): SessionLogSession => ({
  id,
  createdAt,
  entries: [],
});

/** A day's key names its session. On a day with two organizations the second one's has its own name. */
function openDay(
  { sessions }: SessionLoggingState,
  createdAt: string,
  organizationId: Organization["id"] | undefined,
): SessionLogSession {
  const key = getSessionLogDayKey(createdAt);
  const isTaken = (sessions[key]?.organizationId ?? organizationId) !== organizationId;
  const id = isTaken ? `${key}.${organizationId}` : key;
  const day = (sessions[id] ??= emptyDay(id, createdAt));
  day.organizationId = organizationId;
  return day;
}

const section = createSlice({
  name: "sessionLogging",
  initialState,
  reducers: {
    logEntry: {
      // What every tab of a browser is to do alike is decided before.
      prepare: (entry: NewSessionLogEntry) => ({
        payload: { ...entry, id: generateEntryId(), createdAt: entry.createdAt ?? now() },
      }),
      reducer(
        state,
        { payload }: PayloadAction<NewSessionLogEntry & { id: string; createdAt: string }>,
      ) {
        if (!state.userSettings.enabled) return;
        const { organizationId, ...added } = payload;
        const { createdAt } = added;
        const day = openDay(state, createdAt, organizationId);
        state.activeSessionId = day.id;
        if (day.entries.length === 0 || timeOf(day) > timeOf(added)) day.createdAt = createdAt;

        const entry: SessionLogEntry = { ...added, sessionId: day.id };
        const index = findInsertIndex(day.entries, createdAt);
        const neighbours = [day.entries[index - 1], day.entries[index]];
        if (neighbours.some((neighbour) => entriesAreDuplicate(neighbour, entry))) return;
        day.entries.splice(index, 0, entry);
        day.entries.splice(0, day.entries.length - MOST_ENTRIES_A_DAY);
      },
    },
    /** One day, or all of them. What the user saved stays. */
    clearEntries(
      state,
      {
        payload,
      }: PayloadAction<{ sessionId?: string; reason?: SessionLogClearReason } | undefined>,
    ) {
      const { sessionId, reason } = payload ?? {};
      for (const day of Object.values(state.sessions))
        if (sessionId === undefined || day.id === sessionId) day.entries = [];
      state.lastClearedAt = now();
      state.lastClearedReason = reason;
    },
    markLogCopied(
      state,
      {
        payload,
      }: PayloadAction<{ mode: SessionLogCopyMode; timestamp?: string; sessionId?: string }>,
    ) {
      state.lastCopiedMode = payload.mode;
      state.lastCopiedAt = payload.timestamp ?? now();
      state.lastCopiedSessionId = payload.sessionId;
    },
    markClipboardCleared(state) {
      state.clipboardClearedAt = now();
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
    startSession(state) {
      const today = getSessionLogDayKey(Date.now());
      state.sessions[today] ??= emptyDay(today);
      state.activeSessionId = today;
    },
    endSession(state) {
      delete state.activeSessionId;
    },
    /** Moves a day's entries into a session of their own, which stays until it is deleted. */
    saveCurrentSession: {
      prepare: (choice: { sessionId?: string; title?: string } = {}) => ({
        payload: { ...choice, id: generateEntryId() },
      }),
      reducer(
        state,
        { payload }: PayloadAction<{ id: string; sessionId?: string; title?: string }>,
      ) {
        const { id, sessionId = state.activeSessionId, title } = payload;
        const day = state.sessions[sessionId ?? ""];
        const last = day?.entries.at(-1);
        if (!day || !last) return;
        const saved: SessionLogSession = {
          ...day,
          id,
          createdAt: last.createdAt,
          entries: day.entries.map((entry) => ({ ...entry, sessionId: id })),
          // Without one it is named by its time, in the language in which it is looked at.
          title: title ?? day.title,
        };
        state.archivedSessions = [saved, ...state.archivedSessions].sort(
          (one, other) => timeOf(other) - timeOf(one),
        );
        state.sessions[day.id] = { ...emptyDay(day.id), organizationId: day.organizationId };
        state.activeSessionId = day.id;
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
          ? {
              ...initialState,
              others: state.others,
              lastClearedAt: now(),
              lastClearedReason: "signOut" as const,
            }
          : state,
      )
      .addCase(accountDeleted, ({ others }) => ({ ...initialState, others }))
      .addCase(setUserInfo, (state, { payload: user }) => {
        if (!user || user.id === state.ownerId) return state;
        const { others = [], ...former } = state;
        const own = others.find(({ ownerId }) => ownerId === user.id);
        const rest = others.filter((log) => log !== own);
        if (!former.ownerId) return { ...former, ...own, ownerId: user.id, others: rest };
        return {
          ...(own ?? initialState),
          ownerId: user.id,
          others: [former, ...rest].slice(0, MOST_OTHERS),
        };
      }),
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

export const selectSessionLoggingUserSettings = (state: RootState) =>
  state.sessionLogging.userSettings;
export const selectSessionLoggingActiveSessionId = (state: RootState) =>
  state.sessionLogging.activeSessionId;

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

/** A saved session or a day. */
export const selectSessionLoggingSessionById = (
  state: RootState,
  id: string | undefined,
): SessionLogSession | undefined =>
  [...selectSessionLoggingStoredSessions(state), ...selectDays(state)].find(
    (session) => session.id === id,
  );
export const selectSessionLogEntriesBySessionId = (state: RootState, id: string | undefined) =>
  selectSessionLoggingSessionById(state, id)?.entries ?? noEntries;

/** Of the active day. */
export const selectSessionLogEntries = (state: RootState): SessionLogEntry[] =>
  selectDays(state).find(({ id }) => id === state.sessionLogging.activeSessionId)?.entries ??
  noEntries;
/** Of every day. */
export const selectSessionLogEntriesForActiveSessions = createSelector(selectDays, (days) =>
  days.flatMap(({ entries }) => entries),
);
/** Whether there is anything to delete, in whichever organization it was said. */
export const selectHasSessionLogEntries = (state: RootState): boolean =>
  Object.values(state.sessionLogging.sessions).some(({ entries }) => entries.length > 0);
export const selectHasSavedSessions = (state: RootState): boolean =>
  state.sessionLogging.archivedSessions.length > 0;
