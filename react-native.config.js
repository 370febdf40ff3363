const { existsSync } = require("node:fs");
const path = require("node:path");

/**
 * Sentry's native half is linked only into projects that were written with its key: there its plugin has left this file.
 * The settings themselves are gone by the time the phones' tools ask.
 */
const isPrepared = (platform) => existsSync(path.join(__dirname, platform, "sentry.properties"));

module.exports = {
  dependencies: {
    "@sentry/react-native": {
      platforms: {
        ...(!isPrepared("ios") && { ios: null }),
        ...(!isPrepared("android") && { android: null }),
      },
    },
  },
};
