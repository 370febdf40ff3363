// The phones' bundler, as far as the code can tell.
const { createHash } = require("node:crypto");
const { readFileSync } = require("node:fs");
const path = require("node:path");
const { createTransformer } = require("babel-jest").default;
const { transformSync, version } = require("esbuild");

/** The bundler makes every module strict. Without it a wrong write passes in silence. */
const strict = ({ types }) => ({
  visitor: {
    Program({ node }) {
      node.directives.push(types.directive(types.directiveLiteral("use strict")));
    },
  },
});

/** Only Babel knows React Native's kind of types and what runs beside the app's thread, but it takes ten times as long. */
const needsBabel = (text, file) =>
  /\/node_modules\/(@react-native|react-native)\//.test(file) || /worklet|reanimated/.test(text);

function quickly(text, file) {
  const kind = path.extname(file).replace(/^\.[cm]/, ".");
  return transformSync(text, {
    // By the name of an .mjs it would take other packages for Node's kind.
    sourcefile: file.replace(/\.mjs$/, ".js"),
    sourcemap: true,
    loader: kind === ".js" ? "jsx" : kind.slice(1),
    format: "cjs",
    target: "node20",
    jsx: "automatic",
    supported: { "dynamic-import": false },
    banner: '"use strict";',
    tsconfigRaw: { compilerOptions: { useDefineForClassFields: false } },
    logLevel: "silent",
  });
}

const own = createHash("sha256").update(readFileSync(__filename)).update(version).digest("hex");

module.exports = {
  createTransformer({ system }) {
    const babel = createTransformer({
      // The test tool can't follow import().
      plugins: ["dynamic-import-node", strict],
      caller: { name: "metro", bundler: "metro", platform: system, engine: "hermes" },
    });
    return {
      getCacheKey: (text, file, options) =>
        needsBabel(text, file)
          ? babel.getCacheKey(text, file, options)
          : createHash("sha256").update(own).update(file).update(text).digest("hex"),
      process(text, file, options) {
        if (needsBabel(text, file)) return babel.process(text, file, options);
        try {
          return quickly(text, file);
        } catch {
          return babel.process(text, file, options);
        }
      },
    };
  },
};
