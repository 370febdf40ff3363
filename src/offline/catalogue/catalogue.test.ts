import { expect, it } from "vitest";
import { baseLanguage, matchLanguage } from "./matchLanguage";
import { modelDescriptions } from "./modelDescriptions";
import { offlineLanguageSupport } from "./offlineLanguageSupport";
import { withFullAddresses } from "./offlineModels";
import { releaseModels } from "./releaseModels";

const side = (cultureCode: string, translationCode = cultureCode) => ({
  cultureCode,
  translationCode,
});
const [american, british, german] = [side("en-US"), side("en-GB"), side("de-DE")];

it.each([
  ["en_GB", [american, german], american],
  ["en", [american, british], undefined],
  ["fr", [american, german], undefined],
  ["no", [side("nb-NO", "nb"), german], undefined],
  ["nb", [side("no-NO", "nb"), german], side("no-NO", "nb")],
])("finds the side that speaks %s", (code, sides, expected) => {
  expect(matchLanguage(code, sides)).toEqual(expected);
});

it.each([
  ["EN_us", "", "translation speechInput speechOutput"],
  ["zh-CN", "zh", "translation"],
  ["ko-KR", undefined, "translation speechOutput"],
  ["mt-MT", undefined, "speechInput"],
  ["xx", undefined, ""],
])("tells what works offline in %s", (languageCode, machineTranslationLanguageCode, expected) => {
  const support = offlineLanguageSupport(
    { languageCode, machineTranslationLanguageCode },
    modelDescriptions,
  );
  const offered = Object.entries(support).filter(([, isOffered]) => isOffered);
  expect(offered.map(([name]) => name).join(" ")).toBe(expected);
  expect(baseLanguage(languageCode)).toHaveLength(2);
});

it("finds the files beside the app's own models unless they have an address of their own", () => {
  const [model] = releaseModels.slice(-1);
  const [first, second] = model!.artifacts;
  const elsewhere = { ...second!, url: "https://models.example/decoder" };
  for (const base of ["https://own.example/m", "https://own.example/m/"]) {
    const [full] = withFullAddresses([{ ...model!, artifacts: [first!, elsewhere] }], base);
    expect(full?.artifacts.map(({ url }) => url)).toEqual([
      "https://own.example/m/small100-int8-litert/litert-v1/encoder.tflite",
      "https://models.example/decoder",
    ]);
  }
});
