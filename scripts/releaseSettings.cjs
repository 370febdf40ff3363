// Checks a release's settings. If one is missing, the app opens pages that only the local server has.
const { readFileSync } = require("node:fs");
const path = require("node:path");

/** The settings that `.env.example` lists as needed and the environment lacks. */
function missingSettings(environment) {
  const [needed = ""] = readFileSync(path.join(__dirname, "../.env.example"), "utf8").split(
    "# Optional",
  );
  return [...needed.matchAll(/^(EXPO_PUBLIC_\w+)=/gm)]
    .map(([, name]) => name)
    .filter((name) => !environment[name]?.trim());
}

/**
 * Whether an address has a scheme of the app's own, by which phones return from a sign-in. A web address would stay in
 * the browser.
 */
const leadsBack = (address) => /^(?!https?:)[a-z][a-z0-9+.-]*:\/\/[^/]/.test(address);
const isRedirectName = (name) => /_REDIRECT_URL_/.test(name);

/** Whether this is a complete web address over https. Only this computer's own may use http. */
const isWebAddress = (text) =>
  /^(https:\/\/[^/]|http:\/\/(localhost|127\.0\.0\.1|\[::1\])(?![^:/]))/.test(text) &&
  URL.canParse(text);
const isAddressName = (name) => /_URL$|_ISSUER$|_HOST$/.test(name);

/**
 * Whether a page's policy can have this source, such as https: or https://*.lumaro.example. Sockets are only allowed by
 * sources with a scheme.
 */
const isSource = (text) =>
  /^(https:($|\/\/[^/])|http:\/\/(localhost|127\.0\.0\.1|\[::1\])(:|\/|$))/.test(text);

exports.checkReleaseSettings = (environment) => {
  if (environment.NODE_ENV !== "production" || environment.EXPO_PUBLIC_ENV === "Development")
    return;
  const missing = missingSettings(environment);
  if (missing.length > 0)
    throw new Error(
      `This release lacks settings, which .env.example explains: ${missing.join(", ")}`,
    );
  const given = Object.keys(environment).filter(
    (name) => name.startsWith("EXPO_PUBLIC_") && environment[name],
  );
  const broken = given.filter((name) => isAddressName(name) && !isWebAddress(environment[name]));
  if (broken.length > 0)
    throw new Error(
      `These settings are no whole addresses over https, such as https://lumaro.example: ${broken.join(", ")}`,
    );
  const hosts = environment.EXPO_PUBLIC_WEB_HOSTS?.match(/\S+/g) ?? [];
  if (!hosts.every(isSource))
    throw new Error(
      `EXPO_PUBLIC_WEB_HOSTS takes hosts with their scheme, such as https://files.lumaro.example, not ${hosts.find((host) => !isSource(host))}`,
    );
  const misleading = given.filter((name) => isRedirectName(name) && !leadsBack(environment[name]));
  if (misleading.length > 0)
    throw new Error(
      `These settings don't lead back to the app, as msauth://app.lumaro/… would: ${misleading.join(", ")}`,
    );
};
