import type { Organization } from "#/services/records";
import { getSessionLogDayKey, type SessionLogEntry } from "./sessionLogEntries";
import { type SessionLoggingState, type SessionLogSession, timeOf } from "./sessionLoggingState";

/** Gets the day for an entry, or creates it. Each organization has its own days. */
export function openDay(
  { sessions }: SessionLoggingState,
  createdAt: string,
  organizationId: Organization["id"] | undefined,
): SessionLogSession {
  const key = getSessionLogDayKey(createdAt);
  const id = organizationId === undefined ? key : `${key}.${organizationId}`;
  return (sessions[id] ??= { id, createdAt, entries: [], organizationId });
}

/** Selects entries by their ids, all entries of one day, or all entries. */
export interface ChosenEntries {
  /**
   * Views name what they show. A day can hold more by now, from another tab, and what stands under one heading can lie
   * in several days: each organization has its own, and elsewhere a day begins at another time.
   */
  entryIds?: string[];
  sessionId?: string;
}

interface TakenEntries extends Partial<Omit<SessionLogSession, "entries">> {
  /** By time. */
  entries: SessionLogEntry[];
}

/** Takes entries out of the days that hold them. */
export function takeEntries(
  { sessions }: SessionLoggingState,
  { entryIds, sessionId }: ChosenEntries,
): TakenEntries {
  const ids = entryIds && new Set(entryIds);
  const isTaken = ({ id }: SessionLogEntry) => !ids || ids.has(id);
  const taken: TakenEntries = { entries: [] };
  for (const day of Object.values(sessions)) {
    if (!ids && sessionId !== undefined && day.id !== sessionId) continue;
    if (!day.entries.some(isTaken)) continue;
    taken.entries.push(...day.entries.filter(isTaken));
    taken.id = day.id;
    taken.organizationId ??= day.organizationId;
    taken.title ??= day.title;
    day.entries = day.entries.filter((entry) => !isTaken(entry));
    if (day.entries.length === 0) delete day.title;
  }
  taken.entries.sort((one, other) => timeOf(one) - timeOf(other));
  return taken;
}
