// Which of a package's builds the phones' bundler takes, where a package has several.
const path = require("node:path");
const resolve = require("@react-native/jest-preset/jest/resolver");

const sources = path.resolve(__dirname, "../../src");

const isFile = (field) => typeof field === "string";

/** The tool's own setting for names like `#/state` would look for the file at each import anew. */
module.exports = (name, options) =>
  resolve(name.replace(/^#/, sources), {
    ...options,
    packageFilter: (pack) => ({
      ...pack,
      main: [pack["react-native"], pack.browser].find(isFile) ?? pack.main,
    }),
  });
