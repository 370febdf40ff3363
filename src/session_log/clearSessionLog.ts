/*
 * Clears the session log by dispatching to the store directly, so it can be called outside of
 * components. It then shows a notice and reports the clearing to telemetry.
 */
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
} from "./sessionLoggingSection";

/** Deletes one day's entries, or all entries and saved sessions. The logs of the user's other organizations stay. */
export function clearSessionLog({ sessionId }: { sessionId?: string } = {}): void {
  const { dispatch, getState } = getStore();
  // Without a sessionId the entries come from the active sessions, and the saved sessions are
  // deleted one by one below. With one, saved sessions stay untouched.
  const entries = sessionId
    ? selectSessionLogEntriesBySessionId(getState(), sessionId)
    : selectSessionLogEntriesForActiveSessions(getState());
  if (!sessionId)
    for (const { id } of selectSessionLoggingStoredSessions(getState()))
      dispatch(deleteStoredSession(id));
  dispatch(clearEntries({ entryIds: entries.map(({ id }) => id), reason: "manual" }));
  dispatch(markClipboardCleared());
  showNotice("sessionLog_clearSuccess");
  amplitudeLogger.logSessionLogCleared();
}
