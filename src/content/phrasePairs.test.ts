import { describe, expect, it } from "vitest";
import type { PhraseTranslation } from "#/services/records";
import { buildPhrasePairs, type PhrasePairsInput } from "./phrasePairs";

const phrase = (id: number, text: string, packages?: string[]): PhraseTranslation => ({
  id,
  variants: text ? [{ type: "Neutral", text, soundChecksum: text }] : [],
  packages,
  sensitive: false,
  isEvaluationPhrase: false,
  supportsLiveTranslateReply: false,
});

const sourceTranslations = [
  phrase(30, "Cough"),
  phrase(7, "Breathe", ["md"]),
  phrase(9, "Sit", []),
  phrase(8, ""),
  phrase(12, "Smile", ["dental"]),
];
const targetTranslations = [phrase(9, "Sätt dig"), phrase(30, ""), phrase(12, "Le", ["dental"])];

describe("phrase pairs", () => {
  it.each<[string, Partial<PhrasePairsInput>, string[]]>([
    ["all that the packages show, by id", {}, ["7", "9 Sätt dig", "30"]],
    ["those asked for, in their order, each once", { labelIds: [30, 7, 30, 8, 99] }, ["30", "7"]],
    ["none asked for", { labelIds: [] }, []],
    [
      "other packages in force",
      { effectivePackageKeys: ["dental"] },
      ["9 Sätt dig", "12 Le", "30"],
    ],
    ["packages ignored", { ignorePackageVisibility: true, labelIds: [12, 8, 7] }, ["12 Le", "7"]],
    ["no phrases yet", { sourceTranslations: undefined }, []],
    [
      "no phrases of the patient's language yet",
      { targetTranslations: undefined },
      ["7", "9", "30"],
    ],
  ])("%s", (_case, input, expected) => {
    const pairs = buildPhrasePairs({
      effectivePackageKeys: ["md"],
      sourceTranslations,
      targetTranslations,
      ...input,
    });
    expect(
      pairs.map(({ sourceTranslation: { id }, targetTranslation }) =>
        [id, ...(targetTranslation?.variants ?? []).map(({ text }) => text)].join(" "),
      ),
    ).toEqual(expected);
  });
});
