// Pictures and sounds as in a release: a number, under which React Native finds the rest.
const { createHash } = require("node:crypto");
const path = require("node:path");

const folderOf = (file, root) => path.relative(root, path.dirname(file)).split(path.sep).join("/");

module.exports = {
  process(_text, file, { config }) {
    const type = path.extname(file).slice(1);
    const asset = {
      __packager_asset: true,
      httpServerLocation: `/assets/${folderOf(file, config.rootDir)}`,
      scales: [1],
      hash: createHash("md5").update(file).digest("hex"),
      name: path.basename(file, `.${type}`),
      type,
    };
    return {
      code: `module.exports = require("@react-native/assets-registry/registry").registerAsset(${JSON.stringify(asset)});`,
    };
  },
};
