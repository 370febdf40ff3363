import type { Culture, Language } from "#/services/records";

/** The dialect in which a machine speaks a language: the chosen one where there is one, else the usual one. */
export function getTextToSpeechDialect(
  language: Language | undefined,
  chosenDialect?: Culture,
): Culture | undefined {
  // The choice may have been made for another language.
  const chosen = language?.dialects.find(({ cultureCode }) => cultureCode === chosenDialect);
  const speaking = (chosen ? [chosen] : language?.dialects)?.filter(
    ({ hasMachineVoiceSupport }) => hasMachineVoiceSupport,
  );
  return (speaking?.find(({ isDefault }) => isDefault) ?? speaking?.[0])?.cultureCode;
}
