import { expect, it, vi } from "vitest";
import { baseLanguage } from "#/texts/baseLanguage";
import { matchLanguage } from "./matchLanguage";
import { modelDescriptions } from "./modelDescriptions";
import { offlineLanguageSupport } from "./offlineLanguageSupport";
import { artifactsOf } from "./offlineModels";

vi.hoisted(() => {
  process.env.EXPO_PUBLIC_MODEL_DOWNLOAD_URL = "https://own.example/m/";
});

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
])("finds the side with the language %s", (code, sides, expected) => {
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

it("completes the addresses of files, by default on the company's own host", () => {
  const model = { id: "small", revision: "v1" };
  const urlOf = (address?: string) =>
    artifactsOf(model, [["assets/words.bin", 3, "abc"]], address)[0]?.url;
  expect(urlOf()).toBe("https://own.example/m/small/v1/assets/words.bin");
  expect(urlOf("https://models.example/x")).toBe("https://models.example/x/assets/words.bin");
});
