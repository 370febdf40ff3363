import type { Culture } from "#/services/records";

export interface LanguagePair {
  driver?: Culture;
  responder?: Culture;
}

/**
 * In which of the two languages a text is. After a change of the language it was in, the same text counts as
 * being in the new one.
 */
export function findInputLanguage(
  { driver, responder }: LanguagePair,
  given: Culture | undefined,
  previous: LanguagePair = {},
): Culture | undefined {
  if (driver !== previous.driver) return given === responder ? responder : driver;
  return given === driver ? driver : responder;
}
