// Where sign-in providers lead back to on phones. The build reads this file too, and registers these addresses with
// Android: so it imports nothing, and writes each variable out in full, as the bundler needs it.

type Target = "android" | "ios" | "web";

const isLocal = process.env.EXPO_PUBLIC_ENV === "Development";

const googleClientIds = {
  ios: process.env.EXPO_PUBLIC_GOOGLE_CLIENT_ID_IOS,
  web: process.env.EXPO_PUBLIC_GOOGLE_CLIENT_ID_WEB,
  android: isLocal
    ? process.env.EXPO_PUBLIC_GOOGLE_CLIENT_ID_ANDROID_DEVELOPMENT
    : process.env.EXPO_PUBLIC_GOOGLE_CLIENT_ID_ANDROID,
};

/** The local identity provider takes any client. */
export const localClient = isLocal ? "local-app" : "";

export const googleClientId = (target: Target): string => googleClientIds[target] || localClient;

/** Google registers the client's name, turned round, as the scheme that leads back to a phone. */
export const googleRedirectUrl = (target: Target): string =>
  `${googleClientId(target).split(".").reverse().join(".")}:/oauth2redirect`;

/** Organizations' own providers lead back here as well. */
export const microsoftRedirectUrl = (target: Target): string =>
  (target === "android"
    ? process.env.EXPO_PUBLIC_MICROSOFT_REDIRECT_URL_ANDROID
    : process.env.EXPO_PUBLIC_MICROSOFT_REDIRECT_URL_IOS) || "msauth.app.lumaro://auth";
