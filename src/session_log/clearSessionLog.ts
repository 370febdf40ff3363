import { amplitudeLogger } from "#/services/telemetry/amplitudeLogger";
import { getStore } from "#/state/storeHandle";
import { showNotice } from "#/texts/eventTexts";
import {
  clearEntries,
  clearStoredSessions,
  markClipboardCleared,
  type SessionLogClearReason,
} from "./sessionLoggingSection";

interface ClearOptions {
  /** Only this day; the saved sessions then stay. */
  sessionId?: string;
  reason?: SessionLogClearReason;
}

/** Deletes one day's entries, or all there is. */
export function clearSessionLog({ sessionId, reason = "manual" }: ClearOptions = {}): void {
  const { dispatch } = getStore();
  if (!sessionId) dispatch(clearStoredSessions());
  dispatch(clearEntries({ reason, sessionId }));
  dispatch(markClipboardCleared());
  showNotice("sessionLog_clearSuccess");
  amplitudeLogger.logSessionLogCleared();
}
