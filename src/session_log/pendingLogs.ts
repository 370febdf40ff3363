import type { NewSessionLogEntry } from "./sessionLogEntries";

const MOST_PENDING = 25;
let pending: NewSessionLogEntry[] = [];

/** Translations made before it is known whether the user has a session log. Never saved. */
export function queuePendingLog(entry: NewSessionLogEntry): void {
  pending = [...pending, entry].slice(-MOST_PENDING);
}

export function flushPendingLogs(): NewSessionLogEntry[] {
  const entries = pending;
  pending = [];
  return entries;
}

export function clearPendingLogs(): void {
  pending = [];
}
