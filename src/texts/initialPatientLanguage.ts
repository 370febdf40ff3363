import type { Language, LanguageDialect } from "#/services/records";
import { DEFAULT_LOCALE } from "./appText";
import { TargetGender } from "./TargetGender";

const builtInChoice = "es-ES";

interface Choice {
  userLocale?: string;
  remoteConfigLanguageCode?: string;
  /** "remote" if the value was sent by the server. */
  remoteConfigSource?: string;
}

/** Chooses the first patient language. Spanish-speaking staff only get Spanish if the server has sent it. */
function resolveInitialOnboardingTargetLanguageCode(choice: Choice): string | undefined {
  const code = choice.remoteConfigLanguageCode?.trim();
  const isSpanishUser = choice.userLocale?.toLowerCase().startsWith("es");
  if (isSpanishUser && code === builtInChoice && choice.remoteConfigSource !== "remote")
    return DEFAULT_LOCALE;
  return code || undefined;
}

export function selectInitialOnboardingTargetLanguage({
  languages,
  ...choice
}: Choice & { languages: readonly Language[] }): Language | undefined {
  const candidates = [
    resolveInitialOnboardingTargetLanguageCode(choice),
    resolveInitialOnboardingTargetLanguageCode({
      userLocale: choice.userLocale,
      remoteConfigLanguageCode: builtInChoice,
      remoteConfigSource: "default",
    }),
    DEFAULT_LOCALE,
    builtInChoice,
  ];
  for (const candidate of candidates) {
    const language = candidate && languages.find(({ languageCode }) => languageCode === candidate);
    if (language) return language;
  }
  return languages[0];
}

export const getInitialOnboardingTargetGender = (language: Language | undefined): TargetGender =>
  language?.hasGender ? TargetGender.Feminine : TargetGender.Neutral;

export function getInitialOnboardingTargetDialect(
  language: Language | undefined,
): string | undefined {
  const dialects: LanguageDialect[] = language?.dialects ?? [];
  return (dialects.find(({ isDefault }) => isDefault) ?? dialects[0])?.cultureCode;
}
