const path = require("node:path");
const { getDefaultConfig } = require("expo/metro-config");

const config = getDefaultConfig(__dirname);
config.watchFolders = [path.resolve(__dirname, "../../node_modules")];
// Settings are written into the code, so that each of the two apps needs a cache of its own.
config.cacheVersion = process.env.EXPO_PUBLIC_FIRST_SCREEN_ONLY ?? "";
module.exports = config;
