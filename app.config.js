// Completes app.json with what depends on the settings of the build.
const { existsSync } = require("node:fs");
const path = require("node:path");
const { require: requireTypeScript } = require("tsx/cjs/api");
const { googleRedirectUrl, microsoftRedirectUrl } = requireTypeScript(
  "./src/account/sso/redirectAddresses.ts",
  __filename,
);

/** Android hands the app only the addresses that it names. Their host keeps out those of other apps. */
function leadingBack(address) {
  const [, scheme, host] = /^([^:]+):(?:\/\/([^/?#]+))?/.exec(address) ?? [];
  // Without a client of Google's there is no address.
  if (!scheme) return [];
  const data = { scheme, ...(host && { host }) };
  return { action: "VIEW", category: ["DEFAULT", "BROWSABLE"], data };
}

/** Only a release has one. */
const { BUILD_NUMBER } = process.env;

/** By Google's file for the app, messages reach Android phones. It lies beside this one, where there is one. */
const googleServicesFile = "./google-services.json";
const hasGoogleFile = existsSync(path.join(__dirname, googleServicesFile));

module.exports = ({ config }) => ({
  ...config,
  ios: { ...config.ios, ...(BUILD_NUMBER && { buildNumber: BUILD_NUMBER }) },
  android: {
    ...config.android,
    ...(BUILD_NUMBER && { versionCode: Number(BUILD_NUMBER) }),
    ...(hasGoogleFile && { googleServicesFile }),
    intentFilters: [googleRedirectUrl("android"), microsoftRedirectUrl("android")].flatMap(
      leadingBack,
    ),
  },
  plugins: [
    ...config.plugins,
    ...(process.env.EXPO_PUBLIC_SENTRY_DSN ? ["@sentry/react-native"] : []),
  ],
});
