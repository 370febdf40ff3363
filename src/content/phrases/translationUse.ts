import type { TranslationMethod } from "#/session_log/sessionLogEntries";

/** A sentence that was said aloud: of a phrase to the patient, of a reply to the staff. */
export interface TranslationUse {
  phraseId: number;
  sourceText: string;
  targetText: string;
  translationMethod: TranslationMethod;
}
