import { expect, it } from "vitest";
import { extractAppTextElements, fillPlaceholders, foundAppTextMatch, getAppText } from "./appText";
import type { AppTextsState } from "./appTextsSection";
import { builtInTexts } from "./builtInTexts";

const text = (name: string, value: string) => ({ [name]: { name, text: value } });
const texts: AppTextsState = {
  "en-US": { ...text("helpCenter", "Help"), ...text("playlists", "Playlists") },
  "de-DE": { ...text("playlists", "Listen"), ...text("helpCenter", "") },
  "es-ES": text("male", "Hombre"),
};

it.each([
  ["the user's own text", "playlists", undefined, "Listen"],
  ["English for an empty one", "helpCenter", undefined, "Help"],
  [
    "no English where the text is a switch",
    "helpCenter",
    { useDefaultLanguageFallback: false },
    " ",
  ],
  ["no English with only an override either", "helpCenter", { cultureOverride: "es-ES" }, " "],
  ["the override's text", "male", { cultureOverride: "es-ES" }, "Hombre"],
  [
    "the user's own text where the override has none",
    "playlists",
    { cultureOverride: "es-ES" },
    "Listen",
  ],
  [
    "English with an empty override",
    "playlists",
    { cultureOverride: "", useDefaultLanguageFallback: true },
    "Playlists",
  ],
  [
    "the built-in text where nothing is stored",
    "cancel",
    { useDefaultLanguageFallback: false },
    builtInTexts.cancel,
  ],
] as const)("finds %s", (_, key, options, expected) => {
  expect(getAppText(texts, "de-DE", key, options)).toBe(expected);
});

it("gives a blank for a missing text, not its key", () => {
  const missing = getAppText(texts, "sv-SE", "featureFlag_handsFree");
  expect(missing).toBe(" ");
  expect(foundAppTextMatch(missing)).toBe(false);
  expect(foundAppTextMatch("  ")).toBe(true);
});

it("is English before a language is chosen", () =>
  expect(getAppText(texts, undefined, "playlists")).toBe("Playlists"));

it("inserts values unchanged", () => {
  expect(fillPlaceholders("Add to %name%? 100% sure? %other%", { name: "$& 50%name%" })).toBe(
    "Add to $& 50%name%? 100% sure? %other%",
  );
});

const pieces = (marked: string) =>
  extractAppTextElements(marked).map(
    ({ text: piece, type, typeOrder }) => `${type} ${typeOrder}: ${piece}`,
  );

it.each([
  [
    "See <link>terms</link> and <link>policy</link>.",
    ["Text 0: See ", "Link 0: terms", "Text 1:  and ", "Link 1: policy", "Text 2: ."],
  ],
  ["<em>Important</em> news", ["Emphasis 0: Important", "Text 0:  news"]],
  ["plain", ["Text 0: plain"]],
  ["<b>bold</b> stays", ["Text 0: bold stays"]],
  ["No code?<link></link>", ["Link 0: No code?"]],
  ["over <link>two\nlines</link>", ["Link 0: over <link>two\nlines</link>"]],
])("splits %j", (marked, expected) => {
  expect(pieces(marked)).toEqual(expected);
});
