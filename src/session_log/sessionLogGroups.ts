import { getSessionLogDayKey, type SessionLogEntry } from "./sessionLogEntries";

export type GroupedSessionLogEntry = SessionLogEntry & { replies?: SessionLogEntry[] };

export interface SessionLogDayGroup {
  /** Of the day's first entry. */
  day: Date;
  /** By time, each with its replies. */
  entries: GroupedSessionLogEntry[];
}

export const isReplyEntry = ({ origin, metadata }: SessionLogEntry): boolean =>
  origin === "reply" || metadata?.liveTranslateMode === "reply";

/** The phrase that a reply answers: the last one of its label, else whatever was said last. */
function findParent(day: GroupedSessionLogEntry[], reply: SessionLogEntry) {
  const labelId = reply.metadata?.labelId;
  const sameLabel =
    labelId === undefined
      ? undefined
      : day.findLast(({ metadata }) => metadata?.labelId === labelId);
  return sameLabel ?? day.at(-1);
}

/** Days, newest first, with their entries by time; a reply stands under what it answers. */
export function groupSessionLogEntries(
  entries: readonly SessionLogEntry[] = [],
): SessionLogDayGroup[] {
  const timeOf = ({ createdAt }: SessionLogEntry) => new Date(createdAt).getTime();
  const days = new Map<string, SessionLogDayGroup>();
  for (const entry of [...entries].sort((one, other) => timeOf(one) - timeOf(other))) {
    const key = getSessionLogDayKey(entry.createdAt);
    const group = days.get(key) ?? { day: new Date(entry.createdAt), entries: [] };
    days.set(key, group);
    const parent = isReplyEntry(entry) ? findParent(group.entries, entry) : undefined;
    if (parent) (parent.replies ??= []).push(entry);
    else group.entries.push({ ...entry });
  }
  return [...days.values()].reverse();
}
