import * as Application from "expo-application";
import * as ExpoCrypto from "expo-crypto";
import * as ExpoDevice from "expo-device";
import * as Localization from "expo-localization";
import * as SecureStore from "expo-secure-store";
import { Platform } from "react-native";
import type { Device, DeviceLocale } from "./types";

const ID_KEY = "device.uniqueId";

/** iOS changes its own identifier when the maker's last app is removed, so the id is kept in the keychain. */
function keychainId(): string {
  const options = { keychainAccessible: SecureStore.AFTER_FIRST_UNLOCK_THIS_DEVICE_ONLY };
  const fresh = ExpoCrypto.randomUUID();
  try {
    const stored = SecureStore.getItem(ID_KEY, options);
    if (stored) return stored;
    SecureStore.setItem(ID_KEY, fresh, options);
  } catch {
    // The keychain is locked: this run uses a new id, the next one finds the stored one.
  }
  return fresh;
}

let id: string | null = null;
let locales: DeviceLocale[] | null = null;

function readLocales(): DeviceLocale[] {
  locales ??= Localization.getLocales().map(({ languageTag, regionCode }) => ({
    languageTag,
    countryCode: regionCode ?? "",
  }));
  return locales;
}

export const device = {
  uniqueId: () => (id ??= Platform.OS === "android" ? Application.getAndroidId() : keychainId()),
  setUniqueId: () => false,
  manufacturer: () => ExpoDevice.manufacturer ?? "",
  model: () => ExpoDevice.modelName ?? "",
  system: () => ExpoDevice.osName ?? "",
  systemVersion: () => ExpoDevice.osVersion ?? "",
  locales: readLocales,
  preferredLocales: readLocales,
  appVersion: () => Application.nativeApplicationVersion ?? "",
  isEmulator: () => !ExpoDevice.isDevice,
} satisfies Device;
