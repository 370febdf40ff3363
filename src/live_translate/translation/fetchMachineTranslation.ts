/*
 * Asks the backend for a machine translation, with one more try after most failures, and judges
 * the score against the threshold. The result carries the text even if it is blocked, so the
 * decision to hide it lies with the caller. Unless told otherwise, it logs each translation that
 * succeeds.
 */
import { readRecord } from "#/services/answerReaders";
import { ApiEndpoints } from "#/services/apiEndpoints";
import { askBackend } from "#/services/askBackend";
import { amplitudeLogger, AmplitudeLogTypes } from "#/services/telemetry/amplitudeLogger";
import { isBelowAccuracyThreshold, toPercent } from "./accuracy";
import type { Id } from "#/services/records";

/** What the translation is for, for analytics. */
type LiveTranslateMode = "phrase" | "lt-tab" | "lt-reply" | "handsFree" | "back-translation";

export interface MachineTranslationResult {
  translatedText: string;
  /** The backend's confidence, 0 to 1; only when it was asked for. */
  accuracyScore?: number;
  /** The score is below the organization's threshold: the caller must withhold the text. */
  translationBlocked: boolean;
}

type TranslateReply = Omit<MachineTranslationResult, "translationBlocked">;

/**
 * An answer without a usable text counts as a failure. A score that isn't a number, such as null,
 * is left out, so that the checks for undefined below are enough.
 */
const readTranslation = readRecord<TranslateReply>(({ accuracyScore, ...reply }) => {
  const { translatedText } = reply;
  if (typeof translatedText !== "string" || translatedText.trim() === "") return undefined;
  const hasScore = typeof accuracyScore === "number";
  return { ...reply, translatedText, ...(hasScore && { accuracyScore }) };
});

interface MachineTranslationRequest {
  text: string;
  sourceLanguage: string;
  targetLanguage: string;
  liveTranslateMode: LiveTranslateMode;
  organizationId?: Id;
  /**
   * In percent, unlike the score: a score of 0.79 is below a threshold of 80. Giving one also
   * makes the request ask for a score.
   */
  accuracyThreshold?: number;
  logAsEvent?: boolean;
  /**
   * Handed to both tries, so it may be called again for the second.
   */
  onSent?: () => void;
}

/** Gives undefined after any failure. The caller tells the user. */
export async function fetchMachineTranslation({
  text,
  sourceLanguage,
  targetLanguage,
  liveTranslateMode,
  organizationId,
  accuracyThreshold,
  logAsEvent = true,
  onSent,
}: MachineTranslationRequest): Promise<MachineTranslationResult | undefined> {
  const ask = () =>
    askBackend(
      ApiEndpoints.liveTranslation(accuracyThreshold !== undefined, false),
      readTranslation,
      {
        method: "POST",
        data: { text, sourceLanguage, targetLanguage },
        organizationId,
        onSent,
      },
    );
  const first = await ask();
  // Tries once more, unless the backend has refused the request.
  const answer = first.ok || first.why === "refused" ? first : await ask();
  if (!answer.ok) return undefined;
  const { accuracyScore } = answer.value;
  const translationBlocked = isBelowAccuracyThreshold(accuracyScore, accuracyThreshold);
  if (logAsEvent) {
    // Not awaited, so logging doesn't delay the translation.
    void amplitudeLogger.log(AmplitudeLogTypes.LIVE_TRANSLATE_TRANSLATION_MADE, {
      sourceCultureCode: sourceLanguage,
      targetCultureCode: targetLanguage,
      amountOfCharacters: text.length,
      liveTranslateMode,
      translationBlocked,
      ...(accuracyScore !== undefined && { accuracyScore: toPercent(accuracyScore) }),
    });
  }
  return { ...answer.value, translationBlocked };
}
