// @vitest-environment jsdom
import { expect, it } from "vitest";
import { language } from "#/testing/language";
import { requiresTallGlyphSupport } from "#/texts/tallGlyphs";
import {
  filterBySearchTerm,
  findLanguages,
  getActiveLanguageLocale,
  getLanguageSections,
  moveToFront,
  sortByTranslatedName,
} from "./languageList";

const languages = [
  language("sv-SE", { id: 1, name: "Swedish", nativeName: "svenska" }),
  language("pt-BR", { id: 2, name: "Portuguese", nativeName: "português" }),
  language("ar-SA", { id: 3, name: "Arabic", nativeName: "العربية" }),
];
const codes = (found: readonly { languageCode: string }[]) =>
  found.map(({ languageCode }) => languageCode).join(" ");

it.each([
  ["SVENSK", "sv-SE"],
  ["portugues", "pt-BR"],
  ["PORTUGUÊS", "pt-BR"],
  ["  ", "sv-SE pt-BR ar-SA"],
  ["ar", "ar-SA"],
  ["x", ""],
])("finds languages by either name: %j", (searchText, found) => {
  expect(codes(filterBySearchTerm(languages, searchText))).toBe(found);
});

it("marks another form of the chosen language when it isn't listed itself", () => {
  expect(getActiveLanguageLocale(languages, "pt-PT")).toBe("pt-BR");
  expect(getActiveLanguageLocale(languages, "sv-SE")).toBe("sv-SE");
  expect(getActiveLanguageLocale(languages, undefined)).toBeUndefined();
});

it("puts a new language before the sorted others", () => {
  expect(codes(moveToFront(sortByTranslatedName(languages), 1))).toBe("sv-SE ar-SA pt-BR");
  expect(codes(moveToFront(languages, 9))).toBe("sv-SE pt-BR ar-SA");
});

it("lists recent languages only while nothing is searched for", () => {
  const list = (
    searchText: string,
    visible = languages,
    liveTranslate = [] as typeof languages,
  ) => {
    const {
      recent,
      main,
      liveTranslate: live,
    } = getLanguageSections({
      searchText,
      visible,
      visibleForLiveTranslate: liveTranslate,
      recentCodes: ["xx-XX", "ar-SA"],
      recent: findLanguages(languages, ["xx-XX", "ar-SA"]),
      labels: { recent: "Recent", main: "All", liveTranslate: "Live" },
    }) ?? {};
    return [recent, main, live].flatMap((section) =>
      section ? `${section.title}: ${codes(section.languages)}` : [],
    );
  };
  expect(list("")).toEqual(["Recent: ar-SA", "All: sv-SE pt-BR ar-SA"]);
  expect(list(" ")).toEqual(["All: sv-SE pt-BR ar-SA"]);
  expect(list("x", [], languages.slice(0, 1))).toEqual(["All: ", "Live: sv-SE"]);
  expect(list("x", [])).toEqual([]);
});

it.each([
  ["မြန်မာ", undefined, true],
  ["မြန်မာ", "en-US", false],
  ["", "my-MM", true],
  ["\u{116D3}", undefined, true],
  ["English", undefined, false],
])("knows whether %j in %s needs taller lines", (text, culture, isTall) => {
  expect(requiresTallGlyphSupport(text, culture)).toBe(isTall);
});
