import { amplitudeLogger } from "#/services/telemetry/amplitudeLogger";
import { getStore } from "#/state/storeHandle";
import { showNotice } from "#/texts/eventTexts";
import {
  clearEntries,
  deleteStoredSession,
  markClipboardCleared,
  selectSessionLogEntriesBySessionId,
  selectSessionLogEntriesForActiveSessions,
  selectSessionLoggingStoredSessions,
  type SessionLogClearReason,
} from "./sessionLoggingSection";

interface ClearOptions {
  /** Only this day; the saved sessions then stay. */
  sessionId?: string;
  reason?: SessionLogClearReason;
}

/** Deletes one day's entries, or all that the user sees. Logs of other organizations stay. */
export function clearSessionLog({ sessionId, reason = "manual" }: ClearOptions = {}): void {
  const { dispatch, getState } = getStore();
  const entries = sessionId
    ? selectSessionLogEntriesBySessionId(getState(), sessionId)
    : selectSessionLogEntriesForActiveSessions(getState());
  if (!sessionId)
    for (const { id } of selectSessionLoggingStoredSessions(getState()))
      dispatch(deleteStoredSession(id));
  dispatch(clearEntries({ reason, entryIds: entries.map(({ id }) => id) }));
  dispatch(markClipboardCleared());
  showNotice("sessionLog_clearSuccess");
  amplitudeLogger.logSessionLogCleared();
}
