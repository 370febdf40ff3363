import type { TranslationMethod } from "#/session_log/sessionLogEntries";

/** A sentence that was played: a phrase for the patient, or a reply for the staff. */
export interface TranslationUse {
  phraseId: number;
  sourceText: string;
  targetText: string;
  translationMethod: TranslationMethod;
}
