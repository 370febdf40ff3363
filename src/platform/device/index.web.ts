import Constants from "expo-constants";
import { randomId } from "#/platform/crypto";
import { isWebBuild } from "#/platform/target";
import type { Device, DeviceLocale } from "./types";

const WEB_KEY = "deviceKey";
const PHONE_KEY = "phoneDeviceKey";

function read(key: string): string {
  try {
    return localStorage.getItem(key) ?? "";
  } catch {
    return "";
  }
}

function write(key: string, id: string): boolean {
  try {
    localStorage.setItem(key, id);
    return true;
  } catch {
    return false;
  }
}

let phoneId = "";

/** Phones have an id from the start. In a browser the phone app creates one and stores it. */
function readPhoneId(): string {
  phoneId ||= read(PHONE_KEY);
  if (!phoneId) {
    phoneId = randomId();
    write(PHONE_KEY, phoneId);
  }
  return phoneId;
}

function browserLocales(): DeviceLocale[] {
  return navigator.languages.map((languageTag) => {
    let countryCode = "";
    try {
      countryCode = new Intl.Locale(languageTag).maximize().region ?? "";
    } catch {
      // The browser can't read the tag, so the country stays empty.
    }
    return { languageTag, countryCode };
  });
}

export const device = {
  uniqueId: () => (isWebBuild ? read(WEB_KEY) : readPhoneId()),
  setUniqueId: (id) => isWebBuild && write(WEB_KEY, id),
  manufacturer: () => (isWebBuild ? "" : "Browser"),
  model: () => (isWebBuild ? "" : "Browser"),
  system: () => (isWebBuild ? "" : "Android"),
  systemVersion: () => "",
  locales: () => (isWebBuild ? [] : browserLocales()),
  preferredLocales: browserLocales,
  appVersion: () => Constants.expoConfig?.version ?? "",
  isEmulator: () => false,
} satisfies Device;
