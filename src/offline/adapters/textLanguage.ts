import type { LabSessionSettings, SideIndex } from "../contract/labSettings";
import type { LanguageEvidence } from "../contract/stageOutput";

const MIN_CONFIDENCE = 0.8;
const MIN_CONFIDENCE_GAP = 0.1;

export function languageEvidenceIsConfident(
  { score, alternatives }: LanguageEvidence,
  minConfidence = MIN_CONFIDENCE,
  minGap = MIN_CONFIDENCE_GAP,
): boolean {
  return (
    Number.isFinite(score) &&
    score >= minConfidence &&
    // Without the smallest of differences, 0.9 would not lie 0.1 above 0.8.
    (alternatives ?? []).every(
      (other) => Number.isFinite(other.score) && score - other.score + Number.EPSILON >= minGap,
    )
  );
}

/** Which side wrote the text; undefined when that isn't sure. */
export function resolveTextLanguage(
  evidence: LanguageEvidence,
  settings: Pick<
    LabSessionSettings,
    "languagePair" | "textLangDetectionMinConfidence" | "textLangDetectionMinConfidenceGap"
  >,
): SideIndex | undefined {
  const { language, matchedLanguageCode = language } = evidence;
  const codeOf = (side: SideIndex) => settings.languagePair[side].translationCode.toLowerCase();
  // Both speak the same.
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
