import { device } from "#/platform/device";
import { isWebBuild } from "#/platform/target";

interface Locale {
  countryCode?: string | null;
  languageTag?: string;
}

function validCountryCode(candidate: string | null | undefined): string | undefined {
  const code = candidate?.trim().toUpperCase();
  return code && /^[A-Z]{2}$/.test(code) ? code : undefined;
}

/** The country is the last part with two letters after the language: "TW" in "zh-Hant-TW". */
const countryOfTag = (languageTag = ""): string | undefined =>
  languageTag.split(/[-_]/).slice(1).reverse().map(validCountryCode).find(Boolean);

export const deriveCountryCode = (
  [first]: readonly Locale[],
  fallbackTag?: string,
): string | undefined =>
  validCountryCode(first?.countryCode) ??
  countryOfTag(first?.languageTag) ??
  countryOfTag(fallbackTag);

/** The country in the device's settings. Browsers only have it in their language tags. */
export function getConfiguredCountryCode(): string | undefined {
  const locales = device.preferredLocales();
  return deriveCountryCode(
    isWebBuild ? locales.map(({ languageTag }) => ({ languageTag })) : locales,
  );
}
