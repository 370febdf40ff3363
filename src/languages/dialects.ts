import type { Language, LanguageDialect } from "#/services/records";
import { sortByTranslatedName } from "./languageList";

/** Whether there is more than one dialect to speak or hear, so that it is worth asking. */
export const hasSpokenDialects = ({ dialects }: Language): boolean =>
  dialects.filter((dialect) => dialect.hasTranscriptionSupport || dialect.hasMachineVoiceSupport)
    .length > 1;

export function getDefaultDialect({ dialects }: Language): string | undefined {
  const dialect = dialects.length > 1 ? dialects.find(({ isDefault }) => isDefault) : dialects[0];
  return dialect?.cultureCode;
}

/** Dialects without a name first, as they came; the others by name. */
export const sortDialects = (dialects: readonly LanguageDialect[]): LanguageDialect[] => [
  ...dialects.filter(({ name }) => !name),
  ...sortByTranslatedName(dialects.filter(({ name }) => name)),
];
