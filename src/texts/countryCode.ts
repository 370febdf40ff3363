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

/** The country is the last two-letter part behind the language: "zh-Hant-TW" lies in TW. */
const countryOfTag = (languageTag = ""): string | undefined =>
  languageTag.split(/[-_]/).slice(1).reverse().map(validCountryCode).find(Boolean);

export const deriveCountryCode = (
  [first]: readonly Locale[],
  fallbackTag?: string,
): string | undefined =>
  validCountryCode(first?.countryCode) ??
  countryOfTag(first?.languageTag) ??
  countryOfTag(fallbackTag);

/** The country that the device is set to now. A browser only says so within its language tags. */
export function getConfiguredCountryCode(): string | undefined {
  const locales = device.preferredLocales();
  return deriveCountryCode(
    isWebBuild ? locales.map(({ languageTag }) => ({ languageTag })) : locales,
  );
}
