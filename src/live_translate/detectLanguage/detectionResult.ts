/*
 * Turns the backend's answer about a sample into languages that the user can pick.
 * readDetectedLanguages keeps the usable entries of the body, and matchDetectedLanguages then ties
 * their codes to the languages on offer. The confidence travels along unchanged, and
 * getConfidencePillColors gives it a colour.
 */
import { atomColors } from "#/design/tokens/atomColors";
import { type AnswerReader, readJson } from "#/services/answerReaders";
import type { Culture, Language } from "#/services/records";

export interface DetectedLanguage {
  languageCode: Culture;
  /** 0 to 1. */
  confidence: number;
}

/** A detected language that the app offers. */
interface DetectedLanguageMatch {
  language: Language;
  confidence: number;
}

export const readDetectedLanguages: AnswerReader<DetectedLanguage[]> = async (response) => {
  const { languages } = ((await readJson(response)) ?? {}) as { languages?: unknown };
  if (!Array.isArray(languages)) return [];
  return languages.flatMap((entry: Partial<DetectedLanguage> | null) => {
    const { languageCode, confidence } = entry ?? {};
    if (typeof languageCode !== "string" || typeof confidence !== "number") return [];
    const code = languageCode.trim();
    // A code of nothing but spaces is dropped here, while the other entries are kept.
    return code ? [{ languageCode: code, confidence }] : [];
  });
};

/** The ways to match a code with a language, the most exact first. */
const namings: ((language: Language) => (string | undefined)[])[] = [
  ({ languageCode }) => [languageCode],
  ({ machineTranslationLanguageCode }) => [machineTranslationLanguageCode],
  ({ dialects }) => dialects.map(({ cultureCode }) => cultureCode),
  ({ languageCode }) => [languageCode.split("-")[0]],
];

function findLanguage(code: string, languages: readonly Language[]): Language | undefined {
  const wanted = code.toLowerCase().replace("_", "-");
  // Each naming is tried on the whole list before the next, looser one. So "es-es" finds es-ES
  // even if es-MX comes earlier, while a bare "es" gets as far as the last naming and takes the
  // first Spanish entry.
  for (const namesOf of namings) {
    const found = languages.find((language) =>
      namesOf(language).some((name) => name?.toLowerCase() === wanted),
    );
    if (found) return found;
  }
  return undefined;
}

/** The detected languages that the user can choose, in the order of the response, each once. */
export function matchDetectedLanguages(
  detected: readonly DetectedLanguage[],
  languages: readonly Language[],
  mayUseLiveTranslate: boolean,
): DetectedLanguageMatch[] {
  const matches = new Map<Culture, DetectedLanguageMatch>();
  for (const { languageCode, confidence } of detected) {
    const language = findLanguage(languageCode, languages);
    // Two codes can lead to one language, such as pt-BR and pt to pt-PT. The first one keeps its
    // place and its confidence.
    if (!language || matches.has(language.languageCode)) continue;
    if (mayUseLiveTranslate || language.capabilities.verifiedPhrases)
      matches.set(language.languageCode, { language, confidence });
  }
  return [...matches.values()];
}

/**
 * Expects 0 to 100, not the 0 to 1 of a confidence. Both 75 and 50 belong to the middle tier.
 */
export function getConfidencePillColors(percentage: number) {
  if (percentage > 75)
    return { backgroundColor: atomColors.T20LightCyan, color: atomColors.T90Skobeloff };
  if (percentage >= 50)
    return { backgroundColor: atomColors.T10MintCream, color: atomColors.T80LMRTealDark };
  return { backgroundColor: atomColors.Y10Cornsilk, color: atomColors.BR70CoffeeBrown };
}
