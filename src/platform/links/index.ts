import * as WebBrowser from "expo-web-browser";
import { Linking } from "react-native";
import { checkedApp, checkedLink, checkedPage } from "./schemes";
import type { Links } from "./types";

export const openLink = (async (url) => {
  await Linking.openURL(checkedLink(url));
}) satisfies Links["openLink"];

export const openInAppBrowser = (async (url) => {
  const page = checkedPage(url);
  // Some Android phones have no browser that can show a page over another app.
  await WebBrowser.openBrowserAsync(page).catch(() => Linking.openURL(page));
}) satisfies Links["openInAppBrowser"];

export const openApp = (async (url, scheme) => {
  await Linking.openURL(checkedApp(url, scheme));
}) satisfies Links["openApp"];

export const openAppSettings: Links["openAppSettings"] = () => Linking.openSettings();
