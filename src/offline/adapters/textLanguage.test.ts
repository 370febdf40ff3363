/*
 * Checks when detected evidence is enough to assign a text to one of two sides, and when doubt has
 * to give undefined. The settings hold no thresholds, so the defaults of 0.8 for the score and 0.1
 * for the lead apply.
 */
import { expect, it } from "vitest";
import type { LanguageEvidence } from "../contract/stageOutput";
import { resolveTextLanguage } from "./textLanguage";

const english = { name: "English", cultureCode: "en-US", translationCode: "en" };
const spanish = { name: "Spanish", cultureCode: "es-ES", translationCode: "es" };

const rival = (score: number) => [{ language: "pt", score }];

// "ES" also shows that case is ignored. A rival at 0.8 leaves just enough lead for 0.9, one at
// 0.81 leaves only 0.09.
it.each<[string, LanguageEvidence, number | undefined]>([
  ["certain enough", { language: "ES", score: 0.8, alternatives: null }, 1],
  ["just far enough ahead", { language: "en", score: 0.9, alternatives: rival(0.8) }, 0],
  ["too close to another", { language: "en", score: 0.9, alternatives: rival(0.81) }, undefined],
  [
    "ahead of an alternative without a score",
    // The backend's JSON may hold null.
    { language: "en", score: 0.9, alternatives: rival(null as unknown as number) },
    undefined,
  ],
  ["without a score", { language: "en", score: Number.NaN }, undefined],
  ["neither side's", { language: "en", score: 1, matchedLanguageCode: null }, undefined],
])("finds the side of a text whose language is %s", (_, evidence, side) => {
  expect(resolveTextLanguage(evidence, { languagePair: [english, spanish] })).toBe(side);
});

it("needs no certainty if both sides have the same language", () => {
  // French is neither side's language and 0.3 is below the minimum, yet the answer is side 0.
  const evidence = { language: "fr", score: 0.3 };
  expect(resolveTextLanguage(evidence, { languagePair: [english, english] })).toBe(0);
});
