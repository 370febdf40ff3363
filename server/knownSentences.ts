import type { StandInTranslator } from "../src/offline/catalogue/standInModels";
import { samplePhrases } from "./state";

export const baseOf = (culture: string) => culture.split("-")[0] ?? culture;

/**
 * All sentences with a real translation, both online and offline: the sample phrases, and what patients usually say.
 */
export const knownSentences: StandInTranslator["sentences"] = [
  ...samplePhrases().map(({ variants }) =>
    Object.fromEntries(
      Object.entries(variants).map(([culture, wordings]) => [
        baseOf(culture),
        // The first text is the translation, so the neutral one comes first.
        wordings
          .toSorted((a, b) => Number(b.type === "Neutral") - Number(a.type === "Neutral"))
          .map(({ text }) => text),
      ]),
    ),
  ),
  { es: ["Me duele la cabeza."], en: ["My head hurts."] },
  { es: ["Sí, gracias."], en: ["Yes, thank you."] },
];
