import { getSessionLogDayKey, type SessionLogEntry } from "./sessionLogEntries";

export type GroupedSessionLogEntry = SessionLogEntry & { replies?: SessionLogEntry[] };

export interface SessionLogDayGroup {
  /** Of the day's first entry. */
  day: Date;
  /** By time, each with its replies. */
  entries: GroupedSessionLogEntry[];
}

const isReplyEntry = ({ origin, metadata }: SessionLogEntry): boolean =>
  origin === "reply" || metadata?.liveTranslateMode === "reply";

/**
 * Finds the latest entry of the phrase that a reply answers. If that wasn't logged, the reply stands alone. Older
 * replies don't name their question: they belong to the entry before them.
 */
function findParent(day: GroupedSessionLogEntry[], reply: SessionLogEntry) {
  const { questionId, labelId } = reply.metadata ?? {};
  const asked = questionId ?? labelId;
  const question = day
    .filter(
      (entry) => asked !== undefined && entry.metadata?.labelId === asked && !isReplyEntry(entry),
    )
    .at(-1);
  return question ?? (questionId === undefined ? day.at(-1) : undefined);
}

/** Groups entries by day, newest first. Within a day they are sorted by time, with replies under their phrases. */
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
