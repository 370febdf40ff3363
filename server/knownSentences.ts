import type { StandInTranslator } from "../src/offline/catalogue/standInModels";
import { samplePhrases } from "./state";

export const baseOf = (culture: string) => culture.split("-")[0] ?? culture;

/** All that can be translated truly here, with and without a network: the sample phrases, and what patients usually say. */
export const knownSentences: StandInTranslator["sentences"] = [
  ...samplePhrases().map(({ variants }) =>
    Object.fromEntries(
      Object.entries(variants).map(([culture, wordings]) => [
        baseOf(culture),
        // What suits everybody is the translation.
        wordings
          .toSorted((a, b) => Number(b.type === "Neutral") - Number(a.type === "Neutral"))
          .map(({ text }) => text),
      ]),
    ),
  ),
  { es: ["Me duele la cabeza."], en: ["My head hurts."] },
  { es: ["Sí, gracias."], en: ["Yes, thank you."] },
];
