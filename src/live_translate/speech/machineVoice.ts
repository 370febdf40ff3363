import type { Culture, Language } from "#/services/records";

/** The dialect for a language's generated speech: the chosen one, else the default. */
export function getTextToSpeechDialect(
  language: Language | undefined,
  chosenDialect?: Culture,
): Culture | undefined {
  // The chosen dialect may belong to another language.
  const chosen = language?.dialects.find(({ cultureCode }) => cultureCode === chosenDialect);
  const speaking = (chosen ? [chosen] : language?.dialects)?.filter(
    ({ hasMachineVoiceSupport }) => hasMachineVoiceSupport,
  );
  return (speaking?.find(({ isDefault }) => isDefault) ?? speaking?.[0])?.cultureCode;
}
