import { existsSync, readFileSync } from "node:fs";
import path from "node:path";
import type { Culture } from "../../src/services/records";
import { marked } from "../markedText";

type Texts = Record<string, string>;

const folder = path.join(import.meta.dirname, "appTexts");

/** Texts that are missing on purpose, since that turns features off. */
const withheld: Record<Culture, string[]> = {
  "de-DE": ["playlists_copyToClipboard", "helpCenter"],
  "fr-FR": [
    "featureFlag_sessionLogging",
    "featureFlag_handsFree",
    "featureFlag_starredPlaylists",
    "featureFlag_liveTranslate_Reply",
    "featureFlag_liveTranslateVerifiedPhrase",
    "liveTranslateBackTranslation_title",
    "playlists_copyToClipboard",
  ],
};

const fileOf = (culture: Culture) => path.join(folder, `${culture}.json`);

export const hasOwnAppTexts = (culture: Culture): boolean => existsSync(fileOf(culture));

const read = (culture: Culture): Texts =>
  hasOwnAppTexts(culture) ? (JSON.parse(readFileSync(fileOf(culture), "utf8")) as Texts) : {};

/** The English text in place of a missing one, with a mark. Web addresses have none. */
export const markedAppText = (english: string, culture: Culture): string =>
  /^(\{origin\}|https?:)/.test(english) ? english : marked(english, culture);

/** The app texts of each culture. Those that aren't translated are in marked English. */
export function readAppTexts(cultures: Culture[]): Record<Culture, Texts> {
  const english = read("en-US");
  return Object.fromEntries(
    cultures.map((culture) => {
      const own = read(culture);
      const texts = Object.entries(english)
        .filter(([key]) => !withheld[culture]?.includes(key))
        .map(([key, text]) => [key, own[key] ?? markedAppText(text, culture)]);
      return [culture, Object.fromEntries(texts)];
    }),
  );
}
