import { getTextToSpeechDialect } from "#/live_translate/speech/machineVoice";
import type { Culture, Language } from "#/services/records";
import { LiveTranslateRole } from "#/state/LiveTranslateRole";
import type { Speaker } from "./speakers";

const { Driver, Responder } = LiveTranslateRole;

/** One of the two languages of a conversation, with all its codes. */
export interface LanguageSide {
  language: Language;
  /** For speech recognition. */
  speechCultureCode: Culture;
  /** For the machine voice. Missing if there is none. */
  voiceCultureCode?: Culture;
  translationLanguageCode: string;
}
export type LanguageSides = Record<LiveTranslateRole, LanguageSide>;

export function describeSide(language: Language, dialect?: Culture): LanguageSide {
  const speechCultureCode = dialect || language.languageCode;
  const translationLanguageCode = language.machineTranslationLanguageCode || language.languageCode;
  const voiceCultureCode = getTextToSpeechDialect(language, dialect);
  return { language, speechCultureCode, voiceCultureCode, translationLanguageCode };
}

/** The direction of a translation, and the side that listens to it. */
export interface Direction {
  from: LanguageSide;
  into: LanguageSide;
  listener: LiveTranslateRole;
}

/** An unknown speaker counts as the staff. */
export const directionOf = (speaker: Speaker, { driver, responder }: LanguageSides): Direction =>
  speaker === Responder
    ? { from: responder, into: driver, listener: Driver }
    : { from: driver, into: responder, listener: Responder };

export const canTranslate = ({ from, into }: Pick<Direction, "from" | "into">): boolean =>
  [from, into].every(({ language }) => language.capabilities.machineTranslation);

/** "en" matches "en-US", but "fi" doesn't match "fil". */
function handsFreeLanguageCodeMatches(a: string, b: string): boolean {
  const [one, other] = [a.trim().toLowerCase(), b.trim().toLowerCase()];
  return one === other || one.startsWith(`${other}-`) || other.startsWith(`${one}-`);
}

/** Gives the side that speaks the language. */
export function resolveHandsFreeRoleFromLanguageCode(
  code: string | null | undefined,
  sides: LanguageSides,
): Speaker {
  if (!code?.trim()) return "unknown";
  const isOf = ({ speechCultureCode, language }: LanguageSide) =>
    [speechCultureCode, language.languageCode].some((known) =>
      handsFreeLanguageCodeMatches(code, known),
    );
  return [Driver, Responder].find((role) => isOf(sides[role])) ?? "unknown";
}

/** The recognised language, or else the detected one. */
export const getHandsFreeResolvedLanguageCode = (heard: {
  languageCode?: string | null;
  detectedLanguageCode?: string | null;
}): string | undefined =>
  heard.languageCode?.trim() || heard.detectedLanguageCode?.trim() || undefined;

/** Picks the translation for the other side from the hub's translations by language. */
export function findTranslation(
  translations: Record<string, string> | null | undefined,
  speaker: Speaker,
  sides: LanguageSides,
): string {
  const given = Object.entries(translations ?? {});
  const wanted = directionOf(speaker, sides).into.translationLanguageCode;
  const fitting =
    speaker === "unknown"
      ? undefined
      : given.find(([code]) => handsFreeLanguageCodeMatches(code, wanted));
  const [, text] = fitting ?? (given.length === 1 ? given[0] : undefined) ?? [];
  return text?.trim() ?? "";
}
