import type { Culture } from "../../src/services/records";
import type { Utterance, Utterances } from "../contracts";
import { Refusal } from "../http/refusal";

/** By base language. */
export const usualUtterances: Record<string, string[]> = {
  en: ["Where does it hurt?", "Are you tired?"],
  es: ["Me duele la cabeza.", "Sí, gracias."],
};
export const otherUtterance = "Hello [{culture}]";
const usual = new Map(Object.entries(usualUtterances));

const isText = (value: unknown) => typeof value === "string";
const isSwitch = (value: unknown) => typeof value === "boolean";
const isOneOf =
  (...choices: string[]) =>
  (value: unknown) =>
    choices.includes(value as string);

const fits: Record<Exclude<keyof Utterance, "text">, (value: unknown) => boolean> = {
  languageCode: isText,
  speakerId: isText,
  translatedText: isText,
  detectedLanguageCode: isText,
  recognizerMode: isText,
  translationMethod: isOneOf("machine", "verified"),
  verifiedMatch: (value) => typeof value === "object" && value !== null,
  playback: isOneOf("client", "base64", "url", "none"),
  safeToPlay: isSwitch,
};

/** A script comes from outside, and is played much later. */
function isUtterance(value: unknown): boolean {
  if (typeof value !== "object" || value === null) return false;
  const given = value as Record<string, unknown>;
  return (
    isText(given.text) &&
    Object.entries(fits).every(([field, fit]) => given[field] === undefined || fit(given[field]))
  );
}

export function createUtterances(): Utterances {
  let scripted: Utterance[] | null = null;
  const heard = new Map<Culture, number>();

  return {
    next([culture = "en-US"]) {
      if (scripted) {
        const utterance = scripted.shift();
        return utterance && { ...utterance, languageCode: utterance.languageCode ?? culture };
      }
      const texts = usual.get(culture.split("-")[0]?.toLowerCase() ?? "") ?? [
        otherUtterance.replace("{culture}", () => culture),
      ];
      const before = heard.get(culture) ?? 0;
      heard.set(culture, before + 1);
      return { text: texts[before % texts.length] ?? "", languageCode: culture };
    },
    script(utterances) {
      if (utterances && !utterances.every(isUtterance)) throw new Refusal(400);
      scripted = utterances && [...utterances];
      heard.clear();
    },
  };
}
