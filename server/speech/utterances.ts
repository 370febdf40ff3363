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

/** A script comes from outside, and is played much later. */
function isUtterance(value: unknown): boolean {
  if (typeof value !== "object" || value === null) return false;
  const { text, ...others }: Partial<Utterance> = value;
  return (
    typeof text === "string" &&
    [others.languageCode, others.speakerId, others.translatedText, others.playback].every(
      (field) => field === undefined || typeof field === "string",
    )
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
