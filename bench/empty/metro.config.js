const path = require("node:path");
const { getDefaultConfig } = require("expo/metro-config");

const config = getDefaultConfig(__dirname);
config.watchFolders = [path.resolve(__dirname, "../../node_modules")];
// The bundler writes settings into the code, so each of the two apps needs its own cache.
config.cacheVersion = process.env.EXPO_PUBLIC_FIRST_SCREEN_ONLY ?? "";
module.exports = config;
