// A release without one of its settings would lead to pages that only the local server has.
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

/** Phones are led back from a sign-in by a scheme of the app's own: a web address would end in the browser. */
const leadsBack = (address) => /^(?!https?:)[a-z][a-z0-9+.-]*:\/\/[^/]/.test(address);
const redirects = [
  "EXPO_PUBLIC_MICROSOFT_REDIRECT_URL_ANDROID",
  "EXPO_PUBLIC_MICROSOFT_REDIRECT_URL_IOS",
];

/** Whole web addresses; those of the identity providers, which lead back, have a rule of their own. */
const isWebAddress = (text) => /^https?:\/\/[^/]/.test(text) && URL.canParse(text);
const isAddressName = (name) => /_URL$|_ISSUER$|_HOST$/.test(name);

exports.checkReleaseSettings = (environment) => {
  if (environment.NODE_ENV !== "production" || environment.EXPO_PUBLIC_ENV === "Development")
    return;
  const missing = missingSettings(environment);
  if (missing.length > 0)
    throw new Error(
      `This release lacks settings, which .env.example explains: ${missing.join(", ")}`,
    );
  const broken = Object.keys(environment).filter(
    (name) =>
      name.startsWith("EXPO_PUBLIC_") &&
      isAddressName(name) &&
      environment[name] &&
      !isWebAddress(environment[name]),
  );
  if (broken.length > 0)
    throw new Error(
      `These settings are no whole addresses, such as https://lumaro.example: ${broken.join(", ")}`,
    );
  const misleading = redirects.filter((name) => !leadsBack(environment[name]));
  if (misleading.length > 0)
    throw new Error(
      `These settings lead nobody back to the app, as msauth://app.lumaro/… would: ${misleading.join(", ")}`,
    );
};
