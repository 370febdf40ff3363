/*
 * Sends the user's answer about marketing mails to the backend, along with the locale and country
 * it was given in. The request is built by a function that gets all its input as arguments, so it
 * can be tested without a store or a device.
 */
import { selectUserLocale } from "#/state/settingsSection";
import { getStore } from "#/state/storeHandle";
import type { DeviceLocale } from "#/platform/device/types";
import { ApiEndpoints } from "#/services/apiEndpoints";
import { readNothing } from "#/services/answerReaders";
import { askBackend } from "#/services/askBackend";
import { Methods } from "#/services/backendClient";
import { DeviceInfo } from "#/services/deviceInfo";
import { deriveCountryCode } from "#/texts/countryCode";

/**
 * "ZZ" stands in when no country can be derived, for example for "es-419" without any device
 * locale.
 */
const deriveIsoCountry = (locales: readonly DeviceLocale[], locale: string): string =>
  deriveCountryCode(locales, locale) ?? "ZZ";

/** The decision with its language and country, which the law asks for. */
export function buildMarketingConsentRequest(
  isGranted: boolean,
  userLocale: string | null | undefined,
  locales: readonly DeviceLocale[],
) {
  // Uses || instead of ?? so that an empty or blank setting also falls through to the device's
  // first locale, and then to "und".
  const locale = userLocale?.trim() || locales[0]?.languageTag || "und";
  return {
    decision: isGranted ? "granted" : "denied",
    locale,
    country: deriveIsoCountry(locales, locale),
  };
}

/** The user waits at the button. */
const LONGEST_WAIT_MS = 8000;

/** True once the backend has accepted the decision. */
export async function sendMarketingConsent(isGranted: boolean): Promise<boolean> {
  const userLocale = selectUserLocale(getStore().getState());
  const answer = await askBackend(ApiEndpoints.setEmailMarketingConsent(), readNothing, {
    method: Methods.PUT,
    data: buildMarketingConsentRequest(isGranted, userLocale, DeviceInfo.locales()),
    longestWaitMs: LONGEST_WAIT_MS,
  });
  // Failures aren't told apart here: a refusal and an unreachable backend both give false.
  return answer.ok;
}
