import type { Language } from "#/services/records";

/** What the models for use without network understand, speak and translate. */
const speechInputLanguages =
  "bg cs da de el en es et fi fr hr hu it lt lv mt nl pl pt ro ru sk sl sv uk".split(" ");
const speechOutputLanguages =
  "en ko ja ar bg cs da de el es et fi fr hi hr hu id it lt lv nl pl pt ro ru sk sl sv tr uk vi".split(
    " ",
  );
const translationLanguages = (
  "af am ar ast az ba be bg bn br bs ca ceb cs cy da de el en es et fa ff fi fr fy ga gd gl gu ha he hi hr ht hu hy id " +
  "ig ilo is it ja jv ka kk km kn ko lb lg ln lo lt lv mg mk ml mn mr ms my ne nl no ns oc or pa pl ps pt ro ru sd si " +
  "sk sl so sq sr ss su sv sw ta th tl tn tr uk ur uz vi wo xh yi yo zh zu"
).split(" ");

/** The language of a culture code in any of its spellings: "EN_us" is "en". */
export const baseLanguage = (code: string): string => code.toLowerCase().split(/[-_]/)[0]!;

export function offlineLanguageSupport({
  languageCode,
  machineTranslationLanguageCode,
}: Pick<Language, "languageCode" | "machineTranslationLanguageCode">) {
  const base = baseLanguage(machineTranslationLanguageCode || languageCode);
  return {
    translation: translationLanguages.includes(base),
    speechInput: speechInputLanguages.includes(base),
    speechOutput: speechOutputLanguages.includes(base),
  };
}
