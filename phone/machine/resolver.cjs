// Selects the same build of a package as the phones' bundler.
const path = require("node:path");
const resolve = require("@react-native/jest-preset/jest/resolver");

const sources = path.resolve(__dirname, "../../src");

const isFile = (field) => typeof field === "string";

/** Maps names like `#/state` itself: Jest's own setting would look for the file at each import. */
module.exports = (name, options) =>
  resolve(name.replace(/^#/, sources), {
    ...options,
    packageFilter: (pack) => ({
      ...pack,
      main: [pack["react-native"], pack.browser].find(isFile) ?? pack.main,
    }),
  });
