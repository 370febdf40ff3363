import { target } from "#/platform/target";
import { EnvironmentConfig, isDevelopmentMode } from "#/services/environment";

// The bundler puts the values in where a variable is written out in full.
const isLocal = isDevelopmentMode();
const localOr = (path: string, address: string) =>
  isLocal ? `${EnvironmentConfig.API_BASE_URL}${path}` : address;
/** The local identity provider takes any client. */
const localClient = isLocal ? "local-app" : "";

const googleClientIds = {
  ios: process.env.EXPO_PUBLIC_GOOGLE_CLIENT_ID_IOS,
  web: process.env.EXPO_PUBLIC_GOOGLE_CLIENT_ID_WEB,
  android: isLocal
    ? process.env.EXPO_PUBLIC_GOOGLE_CLIENT_ID_ANDROID_DEVELOPMENT
    : process.env.EXPO_PUBLIC_GOOGLE_CLIENT_ID_ANDROID,
};
const googleClientId = googleClientIds[target] || localClient;

export const google = {
  issuer: process.env.EXPO_PUBLIC_GOOGLE_ISSUER || localOr("/oidc", "https://accounts.google.com"),
  clientId: googleClientId,
  /** Google registers the client's name, turned round, as the scheme that leads back to a phone. */
  redirectUrl: `${googleClientId.split(".").reverse().join(".")}:/oauth2redirect`,
  scopes: ["openid", "profile", "email"],
};

const microsoftHost =
  process.env.EXPO_PUBLIC_MICROSOFT_SIGN_IN_HOST ||
  localOr("", "https://login.microsoftonline.com");

/** Where identity providers lead back to on phones. Browsers come back to the app's own callback page. */
export const microsoftSsoRedirectUrl =
  (target === "android"
    ? process.env.EXPO_PUBLIC_MICROSOFT_REDIRECT_URL_ANDROID
    : process.env.EXPO_PUBLIC_MICROSOFT_REDIRECT_URL_IOS) || "msauth.app.lumaro://auth";

export const microsoft = {
  endpoints: {
    authorization: `${microsoftHost}/common/oauth2/v2.0/authorize`,
    token: `${microsoftHost}/common/oauth2/v2.0/token`,
  },
  clientId: process.env.EXPO_PUBLIC_MICROSOFT_CLIENT_ID || localClient,
  redirectUrl: microsoftSsoRedirectUrl,
  scopes: ["openid", "email", "profile"],
  parameters: { prompt: "select_account" },
};
