// The bundler replaces variables only where their full name is written, so none is read by a computed name.

export const DEV = "Development";
const PROD = "Production";

const env = process.env.EXPO_PUBLIC_ENV || PROD;

/** The local server provides the page and the backend at the same address, which web builds use by default. */
function baseUrl(): string {
  const base = process.env.EXPO_PUBLIC_API_BASE_URL || globalThis.location?.origin || "";
  return base.replace(/\/+$/, "");
}

const API_BASE_URL = baseUrl();

/** The local server's page. Releases only link to the pages in their settings. */
const localPage = (name: string) => (env === DEV ? `${API_BASE_URL}/pages/${name}` : "");

export const EnvironmentConfig = {
  ENV: env,
  API_BASE_URL,
  API_TOKEN: process.env.EXPO_PUBLIC_API_TOKEN ?? "",
  ADMIN_PORTAL_URL: process.env.EXPO_PUBLIC_ADMIN_PORTAL_URL || `${API_BASE_URL}/pages/portal`,
  AMPLITUDE_KEY: process.env.EXPO_PUBLIC_AMPLITUDE_KEY ?? "",
  SEARCH_API_URL: process.env.EXPO_PUBLIC_SEARCH_API_URL || `${API_BASE_URL}/search-v1`,
  SEARCH_API_V2_URL: `${API_BASE_URL}/api/search`,
  MODEL_DOWNLOAD_URL: process.env.EXPO_PUBLIC_MODEL_DOWNLOAD_URL || `${API_BASE_URL}/files/models`,
  LOG_BOX_DISABLED: process.env.EXPO_PUBLIC_LOG_BOX_DISABLED === "true",
  CONTACT_EMAIL: process.env.EXPO_PUBLIC_CONTACT_EMAIL || "help@lumaro.example",
  WEBSITE_URL: process.env.EXPO_PUBLIC_WEBSITE_URL || `${API_BASE_URL}/pages/home`,
  INSTAGRAM_URL: process.env.EXPO_PUBLIC_INSTAGRAM_URL || localPage("instagram"),
  INSTAGRAM_USER: process.env.EXPO_PUBLIC_INSTAGRAM_USER ?? "",
  FACEBOOK_URL: process.env.EXPO_PUBLIC_FACEBOOK_URL || localPage("facebook"),
  FACEBOOK_PAGE_ID: process.env.EXPO_PUBLIC_FACEBOOK_PAGE_ID ?? "",
  TWITTER_URL: process.env.EXPO_PUBLIC_TWITTER_URL || localPage("twitter"),
  LINKEDIN_URL: process.env.EXPO_PUBLIC_LINKEDIN_URL || localPage("linkedin"),
  CUSTOMER_IO_SITE_ID: process.env.EXPO_PUBLIC_CUSTOMER_IO_SITE_ID ?? "",
  CUSTOMERIO_CDP_API_KEY: process.env.EXPO_PUBLIC_CUSTOMERIO_CDP_API_KEY ?? "",
} as const;

export function isDevelopmentMode(): boolean {
  return EnvironmentConfig.ENV === DEV;
}
