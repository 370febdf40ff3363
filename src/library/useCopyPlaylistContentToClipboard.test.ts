/*
 * Checks the clipboard text as one exact string, so that line breaks and the order of phrases
 * count as well as the words.
 */
import { expect, it } from "vitest";
import type { PhrasePair } from "#/content/phrasePairs";
import type { PhraseTranslation } from "#/services/records";
import { getPlaylistClipboardText } from "./useCopyPlaylistContentToClipboard";

const phrase = (...variants: [type: string, text: string][]) =>
  ({ variants: variants.map(([type, text]) => ({ type, text })) }) as PhraseTranslation;

it("copies the phrases that both sides can read, worded for the patient's gender", () => {
  // The second phrase has no translation and must leave nothing behind, not even an empty line.
  // The third has no feminine variant and falls back to its first one.
  const phrases: PhrasePair[] = [
    {
      sourceTranslation: phrase(["Neutral", "Are you tired?"]),
      targetTranslation: phrase(["Masculine", "¿Está cansado?"], ["Feminine", "¿Está cansada?"]),
    },
    { sourceTranslation: phrase(["Neutral", "Please wait."]) },
    {
      sourceTranslation: phrase(["Neutral", "Sit."]),
      targetTranslation: phrase(["Neutral", "Siéntese."]),
    },
  ];
  expect(getPlaylistClipboardText(phrases, "Feminine")).toBe(
    "Are you tired?\n¿Está cansada?\n\nSit.\nSiéntese.\n\n",
  );
});
