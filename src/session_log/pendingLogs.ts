import { getOrganizationId, rememberLog } from "./rememberLog";
import type { NewSessionLogEntry } from "./sessionLogEntries";

const MOST_PENDING = 25;
let pending: { entry: NewSessionLogEntry; isSameLog: () => boolean }[] = [];

/** Queues translations until it is known whether the user has a session log. The queue is lost when the app ends. */
export function queuePendingLog(entry: NewSessionLogEntry): void {
  pending = [...pending, { entry, isSameLog: rememberLog() }].slice(-MOST_PENDING);
}

export function flushPendingLogs(): NewSessionLogEntry[] {
  const own = pending.filter(({ isSameLog }) => isSameLog());
  pending = [];
  return own.map(({ entry }) => ({ ...entry, organizationId: getOrganizationId() }));
}
