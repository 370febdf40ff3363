/*
 * Reduces a language record and an optional dialect to the name and codes of one side.
 */
import { getLanguageDisplayNames } from "#/languages/getLanguageDisplayNames";
import type { LanguageSide } from "#/offline/contract/labSettings";
import type { Culture, Language } from "#/services/records";

/** The chosen dialect counts, else the usual one. */
export function toLanguageSide(language: Language, chosenDialect?: Culture): LanguageSide {
  const { dialects, languageCode, machineTranslationLanguageCode } = language;
  // Ends with the first dialect if none is chosen or marked as default. With no dialects it is
  // undefined, and the language's own code stands in below.
  const dialect =
    dialects.find(({ cultureCode }) => cultureCode === chosenDialect) ??
    dialects.find(({ isDefault }) => isDefault) ??
    dialects[0];
  return {
    name: getLanguageDisplayNames(language, dialect?.cultureCode).name,
    cultureCode: dialect?.cultureCode || languageCode,
    translationCode: machineTranslationLanguageCode || languageCode,
  };
}
