import type { Culture, Organization } from "#/services/records";

export type SessionLogDirection = "hcpToPatient" | "patientToHcp";
export type SessionLogOrigin = "phrase" | "reply" | "liveTranslate";
export type TranslationMethod = "verified" | "machine";
export type SessionLogSpeaker = "hcp" | "patient";

/** Where a translation was used. */
export interface SessionLogEntryMetadata {
  labelId?: number;
  /** The phrase that a reply answers. */
  questionId?: number;
  playlistId?: number;
  contentGroupId?: number;
  route?: string;
  searchQuery?: string;
  /** "handsFree", or "reply" for the answer to a phrase. */
  liveTranslateMode?: string;
}

export interface SessionLogEntry {
  id: string;
  /** The day or the saved session that holds it. */
  sessionId: string;
  createdAt: string;
  /** The turns of a conversation that it came from. */
  correlationIds?: string[];
  direction: SessionLogDirection;
  origin: SessionLogOrigin;
  translationMethod: TranslationMethod;
  speaker: SessionLogSpeaker;
  sourceText: string;
  targetText: string;
  sourceLanguageCode?: Culture;
  sourceLanguageName?: string;
  targetLanguageCode?: Culture;
  targetLanguageName?: string;
  metadata?: SessionLogEntryMetadata;
}

export type NewSessionLogEntry = Omit<SessionLogEntry, "id" | "sessionId" | "createdAt"> & {
  createdAt?: string;
  /** The user's organization at that time. */
  organizationId?: Organization["id"];
};

/** "2026-03-09", as the device's own calendar has it. */
export function getSessionLogDayKey(time: Date | string | number): string {
  const date = new Date(time);
  const parts = [date.getFullYear(), date.getMonth() + 1, date.getDate()];
  return parts.map((part) => String(part).padStart(2, "0")).join("-");
}

export function generateEntryId(): string {
  const random = Array.from({ length: 6 }, () => Math.floor(Math.random() * 36).toString(36));
  return `${Date.now().toString(36)}-${random.join("")}`;
}

const timeOf = ({ createdAt }: { createdAt: string }): number => new Date(createdAt).getTime();

/**
 * Finds an entry's place among those of its day, which are sorted by time. Entries of the same time keep their order.
 */
export function findInsertIndex(entries: readonly SessionLogEntry[], createdAt: string): number {
  const time = timeOf({ createdAt });
  let low = 0;
  let high = entries.length;
  while (low < high) {
    const middle = (low + high) >>> 1;
    if (timeOf(entries[middle]!) <= time) low = middle + 1;
    else high = middle;
  }
  return low;
}

const DUPLICATE_WITHIN_MS = 5000;

const identityOf = ({ metadata = {}, ...entry }: SessionLogEntry): string =>
  JSON.stringify([
    entry.correlationIds ?? [],
    entry.origin,
    entry.direction,
    entry.translationMethod,
    entry.speaker,
    entry.sourceText,
    entry.targetText,
    entry.sourceLanguageCode,
    entry.targetLanguageCode,
    metadata.labelId,
    metadata.questionId,
    metadata.playlistId,
    metadata.contentGroupId,
    metadata.route,
    metadata.searchQuery,
    metadata.liveTranslateMode,
  ]);

/** Recognizes a translation that several views have reported. */
export const entriesAreDuplicate = (
  existing: SessionLogEntry | undefined,
  added: SessionLogEntry,
): boolean =>
  existing !== undefined &&
  Math.abs(timeOf(existing) - timeOf(added)) <= DUPLICATE_WITHIN_MS &&
  identityOf(existing) === identityOf(added);
