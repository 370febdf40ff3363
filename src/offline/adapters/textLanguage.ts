/*
 * Decides from a detector's evidence which of two sides a text belongs to. `resolveTextLanguage`
 * first looks for the one side whose code matches, then asks `languageEvidenceIsConfident` whether
 * the score is high enough and far enough ahead of every alternative.
 */
import type { LabSessionSettings, SideIndex } from "../contract/labSettings";
import type { LanguageEvidence } from "../contract/stageOutput";

const MIN_CONFIDENCE = 0.8;
const MIN_CONFIDENCE_GAP = 0.1;

export function languageEvidenceIsConfident(
  { score, alternatives }: LanguageEvidence,
  minConfidence = MIN_CONFIDENCE,
  minGap = MIN_CONFIDENCE_GAP,
): boolean {
  // Without alternatives the score alone decides. An alternative whose score is no finite number
  // counts as doubt.
  return (
    Number.isFinite(score) &&
    score >= minConfidence &&
    // 0.9 - 0.8 is slightly less than 0.1 in floating point.
    (alternatives ?? []).every(
      (other) => Number.isFinite(other.score) && score - other.score + Number.EPSILON >= minGap,
    )
  );
}

/** Finds the side whose language the text is in. Undefined if that is uncertain. */
export function resolveTextLanguage(
  evidence: LanguageEvidence,
  settings: Pick<
    LabSessionSettings,
    "languagePair" | "textLangDetectionMinConfidence" | "textLangDetectionMinConfidenceGap"
  >,
): SideIndex | undefined {
  // The default replaces only undefined. A null stays and matches neither side.
  const { language, matchedLanguageCode = language } = evidence;
  const codeOf = (side: SideIndex) => settings.languagePair[side].translationCode.toLowerCase();
  // With equal codes the evidence can't tell the sides apart, so it isn't consulted.
  if (codeOf(0) === codeOf(1)) return 0;
  const isWrittenBy = (side: SideIndex) => codeOf(side) === matchedLanguageCode?.toLowerCase();
  const isSure =
    isWrittenBy(0) !== isWrittenBy(1) &&
    languageEvidenceIsConfident(
      evidence,
      settings.textLangDetectionMinConfidence,
      settings.textLangDetectionMinConfidenceGap,
    );
  return isSure ? (isWrittenBy(0) ? 0 : 1) : undefined;
}
