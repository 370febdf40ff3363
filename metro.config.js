// Answers of Expo's `fetch` are no `Response`, which sign-in needs, and hide that they broke off.
process.env.EXPO_PUBLIC_USE_RN_FETCH = "1";

const path = require("node:path");
const { getDefaultConfig } = require("expo/metro-config");
const { checkReleaseSettings } = require("./scripts/releaseSettings.cjs");

checkReleaseSettings(process.env);

const config = getDefaultConfig(__dirname);

// The server, its recordings and the tests never belong into a bundle.
const root = path.resolve(__dirname).replace(/[.*+?^${}()|[\]\\]/g, "\\$&");
config.resolver.blockList = [
  new RegExp(`^${root}/(server|e2e|phone|dist|bench|\\.cache)/.*`),
  new RegExp(`^${root}/src/.*\\.test\\.tsx?$`),
];

// The settings and app.json are written into the code. Without a cache of its own, a release would have the version of
// the one before.
const settings = Object.entries(process.env).filter(([name]) => name.startsWith("EXPO_PUBLIC_"));
config.cacheVersion = JSON.stringify([settings.sort(), require("./app.json")]);

// Runs at every import(): it fetches what late parts of the app share before the first of them, and not with the page.
config.transformer.asyncRequireModulePath = path.join(
  __dirname,
  "src/navigation/sharedCodeFirst.js",
);

module.exports = config;
