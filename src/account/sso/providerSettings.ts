/*
 * Builds the settings that `signIn.authorize` takes for Google and Microsoft, once, when the
 * module loads. For the provider's address a build variable wins; without one, development mode
 * uses the backend's base address and other modes the provider's public one.
 */
import { target } from "#/platform/target";
import { EnvironmentConfig, isDevelopmentMode } from "#/services/environment";
import {
  googleClientId,
  googleRedirectUrl,
  localClient,
  microsoftRedirectUrl,
} from "./redirectAddresses";

const localOr = (path: string, address: string) =>
  isDevelopmentMode() ? `${EnvironmentConfig.API_BASE_URL}${path}` : address;

/**
 * `OrganizationMicrosoftSsoButton` compares an organization's issuer with this one exactly, so
 * even a trailing slash makes them differ.
 */
export const google = {
  issuer: process.env.EXPO_PUBLIC_GOOGLE_ISSUER || localOr("/oidc", "https://accounts.google.com"),
  clientId: googleClientId(target),
  redirectUrl: googleRedirectUrl(target),
  scopes: ["openid", "profile", "email"],
  givesPagesTheToken: true,
};

/**
 * The path is empty because the endpoints below add their own.
 */
const microsoftHost =
  process.env.EXPO_PUBLIC_MICROSOFT_SIGN_IN_HOST ||
  localOr("", "https://login.microsoftonline.com");

/** The redirect address on phones. Browsers use the app's callback page. */
export const microsoftSsoRedirectUrl = microsoftRedirectUrl(target);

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

export const hasSsoProviders = !!google.clientId || !!microsoft.clientId || target === "ios";
