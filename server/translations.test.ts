import { expect, test } from "vitest";
import { sampleState } from "./state";
import { SampleTranslations } from "./translations";

test("the language of a text is the scripted one, that of a sample phrase, or unknown", () => {
  const translations = new SampleTranslations(sampleState({}));
  const alternatives = [{ language: "pt", score: 0.4 }];
  translations.script([
    { text: "Ja", language: "sv-SE", languageScore: 0.6, alternatives, matchedLanguageCode: null },
    { text: "Are you tired?", translatedText: "Trött?" },
    { text: "Wait", delayMs: 50 },
  ]);
  expect(
    ["Ja", "Are you tired?", "¿Está cansada?", "Sí, gracias", "Wait"].map((text) =>
      translations.detectTextLanguage(text),
    ),
  ).toEqual([
    { language: "sv-SE", score: 0.6, alternatives, matchedLanguageCode: null },
    { language: "en-US", score: 0.99 },
    { language: "es-ES", score: 0.99 },
    { language: "es-ES", score: 0.99 },
    { score: 0.99, delayMs: 50 },
  ]);
  expect(translations.translate("Ja", "sv", "en").translatedText).toMatch(/^Ja \[en \d{4}\]$/);
  expect(() => translations.script([{ text: "A", delayMs: "soon" as never }])).toThrow();
});
