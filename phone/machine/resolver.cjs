// Which of a package's builds the phones' bundler takes, where a package has several.
const resolve = require("@react-native/jest-preset/jest/resolver");

const isFile = (field) => typeof field === "string";

module.exports = (name, options) =>
  resolve(name, {
    ...options,
    packageFilter: (pack) => ({
      ...pack,
      main: [pack["react-native"], pack.browser].find(isFile) ?? pack.main,
    }),
  });
