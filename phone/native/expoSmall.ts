// The facts about phone and app that Expo's smaller packages provide.
import { randomUUID } from "node:crypto";
import { expoModule } from "../machine/modules";
import { isIos, kept, once } from "../machine/phone";

const deviceId = once("deviceId", randomUUID);

expoModule("ExpoApplication", () => ({
  applicationName: "Lumaro",
  applicationId: "app.lumaro",
  nativeApplicationVersion: "1.0.0",
  nativeBuildVersion: "1",
  ...(isIos
    ? { getIosIdForVendorAsync: async () => deviceId }
    : { androidId: deviceId.replaceAll("-", "").slice(0, 16) }),
}));

/** An older phone. A journey that needs a new one sets this before the app starts. */
export const device = kept("device", () => ({ osVersion: isIos ? "16.4" : "14" }));

expoModule("ExpoDevice", () => ({
  isDevice: true,
  brand: isIos ? "Apple" : "google",
  manufacturer: isIos ? "Apple" : "Google",
  modelName: isIos ? "iPhone 15" : "Pixel 8",
  deviceType: 1,
  osName: isIos ? "iOS" : "Android",
  osVersion: device.osVersion,
  totalMemory: 8e9,
}));

export const locale = kept("locale", () => ({
  languageTag: "en-US",
  languageCode: "en",
  regionCode: "US",
}));

expoModule("ExpoLocalization", () => ({
  getLocales: () => [
    { ...locale, textDirection: "ltr", decimalSeparator: ".", digitGroupingSeparator: "," },
  ],
  getCalendars: () => [
    { calendar: "gregory", timeZone: "Europe/Stockholm", uses24hourClock: true, firstWeekday: 2 },
  ],
}));

expoModule("ExpoAsset", () => ({ downloadAsync: async (url: string) => url }));
expoModule("ExpoFontLoader", () => ({ getLoadedFonts: () => [], loadAsync: async () => {} }));
expoModule("ExpoSystemUI", () => ({
  setBackgroundColorAsync: async () => {},
  getBackgroundColorAsync: async () => null,
}));
expoModule("ExponentConstants", () => ({
  name: "Lumaro",
  systemFonts: [],
  manifest: null,
  sessionId: randomUUID(),
}));
expoModule("ExpoSplashScreen", () => ({
  preventAutoHideAsync: async () => true,
  hide: () => {},
  setOptions: () => {},
}));
expoModule("ExpoCryptoAES", () => ({
  EncryptionKey: expo.SharedObject,
  SealedData: expo.SharedObject,
}));
expoModule("ExpoKeepAwake", () => ({ activate: async () => {}, deactivate: async () => {} }));
expoModule("ExpoStoreReview", () => ({
  isAvailableAsync: async () => true,
  requestReview: async () => {},
}));

const clipboard = kept("clipboard", () => ({ text: "" }));
expoModule("ExpoClipboard", () => ({
  getStringAsync: async () => clipboard.text,
  hasStringAsync: async () => clipboard.text !== "",
  setStringAsync: async (text: string) => {
    clipboard.text = text;
    return true;
  },
}));
