import { getOrganizationId, rememberLog } from "./rememberLog";
import type { NewSessionLogEntry } from "./sessionLogEntries";

const MOST_PENDING = 25;
let pending: { entry: NewSessionLogEntry; isSameLog: () => boolean }[] = [];

/** Translations made before it is known whether the user has a session log. Never saved. */
export function queuePendingLog(entry: NewSessionLogEntry): void {
  pending = [...pending, { entry, isSameLog: rememberLog() }].slice(-MOST_PENDING);
}

export function flushPendingLogs(): NewSessionLogEntry[] {
  const own = pending.filter(({ isSameLog }) => isSameLog());
  pending = [];
  return own.map(({ entry }) => ({ ...entry, organizationId: getOrganizationId() }));
}
