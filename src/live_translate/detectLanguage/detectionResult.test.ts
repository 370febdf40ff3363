/*
 * Checks how a backend body becomes a list of languages to choose from: readDetectedLanguages
 * filters the body, matchDetectedLanguages looks the codes up in a small fixed offer, and
 * getConfidencePillColors grades the confidence.
 */
import { expect, it } from "vitest";
import type { Language } from "#/services/records";
import {
  getConfidencePillColors,
  matchDetectedLanguages,
  readDetectedLanguages,
} from "./detectionResult";

const language = (languageCode: string, fields: Partial<Language> = {}) =>
  ({
    languageCode,
    dialects: [],
    capabilities: { verifiedPhrases: true },
    ...fields,
  }) as unknown as Language;

/**
 * The order counts: es-MX stands before es-ES, so " ES-es " can only find es-ES if an exact code
 * outranks an earlier language of the same base.
 */
const offered = [
  language("es-MX"),
  language("es-ES"),
  language("pt-PT", { dialects: [{ cultureCode: "pt-BR" }] as Language["dialects"] }),
  language("zh-CN", { machineTranslationLanguageCode: "zh-Hans" }),
  language("so-SO", { capabilities: { verifiedPhrases: false } as Language["capabilities"] }),
];

it.each([
  ["the code itself, before one of the same base", " ES-es ", "es-ES"],
  ["the code for translations", "zh-hans", "zh-CN"],
  ["a dialect, written with an underscore", "pt_BR", "pt-PT"],
  ["the first of the same base", "es", "es-MX"],
  ["nothing that the app offers", "sv-SE", undefined],
])("finds a language by %s", async (_case, languageCode, expected) => {
  const detected = await readDetectedLanguages(
    Response.json({ languages: [{ languageCode, confidence: 0.9 }] }),
  );
  const [match] = matchDetectedLanguages(detected, offered, true);
  expect(match?.language.languageCode).toBe(expected);
});

it("lists each language once, and only those that may be used", () => {
  // pt-BR finds pt-PT by its dialect and pt finds it again by its base, so the later 0.1 must not
  // replace 0.7. so-SO lacks verified phrases and may only appear in the second list.
  const detected = [
    { languageCode: "pt-BR", confidence: 0.7 },
    { languageCode: "so", confidence: 0.2 },
    { languageCode: "pt", confidence: 0.1 },
  ];
  const listed = (mayUseAll: boolean) =>
    matchDetectedLanguages(detected, offered, mayUseAll).map(({ language: found, confidence }) => [
      found.languageCode,
      confidence,
    ]);
  expect(listed(false)).toEqual([["pt-PT", 0.7]]);
  expect(listed(true)).toEqual([
    ["pt-PT", 0.7],
    ["so-SO", 0.2],
  ]);
});

it.each<[unknown, unknown[]]>([
  [
    {
      languages: [
        { languageCode: " sv ", confidence: 0.93 },
        { languageCode: "", confidence: 1 },
        { languageCode: 7, confidence: 1 },
        null,
      ],
    },
    [{ languageCode: "sv", confidence: 0.93 }],
  ],
  [{}, []],
  [null, []],
])("takes what it can use of %j", async (body, expected) => {
  expect(await readDetectedLanguages(Response.json(body))).toEqual(expected);
});

it("shows by colour how sure a language is", () => {
  // indexOf gives the place of the first equal colour, so 0, 1, 1, 3 means that 75 and 50 share a
  // colour and the other two differ, whichever colours are used.
  const tiers = [76, 75, 50, 49].map((percentage) => getConfidencePillColors(percentage).color);
  expect(tiers.map((color) => tiers.indexOf(color))).toEqual([0, 1, 1, 3]);
});
