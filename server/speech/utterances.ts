/*
 * Supplies the texts that count as heard, from a script if one is set, otherwise from the usual
 * ones of the language in turn. The script and a count per culture are shared by all methods, so
 * each call to next() moves on, and giveBack() undoes one.
 */
import type { Culture } from "../../src/services/records";
import type { Utterance, Utterances } from "../contracts";
import { checkScript, isOneOf, isSwitch, isText } from "../control/checkScript";

/** By base language. */
export const usualUtterances: Record<string, string[]> = {
  en: ["Where does it hurt?", "Are you tired?"],
  es: ["Me duele la cabeza.", "Sí, gracias."],
};
export const otherUtterance = "Hello [{culture}]";
const usual = new Map(Object.entries(usualUtterances));

const fields: Parameters<typeof checkScript<Utterance>>[1] = {
  languageCode: isText,
  speakerId: isText,
  translatedText: isText,
  detectedLanguageCode: isText,
  recognizerMode: isText,
  translationMethod: isOneOf("machine", "verified"),
  verifiedMatch: (value) => typeof value === "object" && value !== null,
  playback: isOneOf("client", "base64", "url", "none"),
  safeToPlay: isSwitch,
  superseded: isSwitch,
};

export function createUtterances(): Utterances {
  // null means the usual texts. A script that has run out stays in force, and next() then returns
  // undefined.
  let scripted: Utterance[] | null = null;
  const heard = new Map<Culture, number>();

  const utterances: Utterances = {
    next([culture = "en-US"]) {
      if (scripted) {
        const utterance = scripted.shift();
        return utterance && { ...utterance, languageCode: utterance.languageCode ?? culture };
      }
      // "es-MX" uses the texts of "es".
      const texts = usual.get(culture.split("-")[0]?.toLowerCase() ?? "") ?? [
        otherUtterance.replace("{culture}", () => culture),
      ];
      const before = heard.get(culture) ?? 0;
      heard.set(culture, before + 1);
      return { text: texts[before % texts.length] ?? "", languageCode: culture };
    },
    giveBack(utterance) {
      const { languageCode = "" } = utterance;
      if (scripted) scripted.unshift(utterance);
      else heard.set(languageCode, (heard.get(languageCode) ?? 1) - 1);
    },
    recorded(cultures) {
      const [culture = "en-US"] = cultures;
      const before = heard.get(culture) ?? 0;
      // Steps back first, so the recording gives the text heard last instead of the following one.
      if (!scripted && before > 0) heard.set(culture, before - 1);
      return utterances.next(cultures);
    },
    script(given) {
      // Checked before anything changes, so an invalid script leaves the present one in place.
      if (given !== null) checkScript(given, fields);
      // A copy, because next() removes entries from it.
      scripted = given && [...given];
      heard.clear();
    },
  };
  return utterances;
}
