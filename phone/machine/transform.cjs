// Compiles code like the phones' bundler.
const { createHash } = require("node:crypto");
const { readFileSync } = require("node:fs");
const path = require("node:path");
const { createTransformer } = require("babel-jest").default;
const { transformSync, version } = require("esbuild");

/** The bundler makes every module strict. Without that, a forbidden assignment would fail silently. */
const strict = ({ types }) => ({
  visitor: {
    Program({ node }) {
      node.directives.push(types.directive(types.directiveLiteral("use strict")));
    },
  },
});

/** Only Babel supports React Native's types and worklets, but it takes ten times as long. */
const needsBabel = (text, file) =>
  /\/node_modules\/(@react-native|react-native)\//.test(file) || /worklet|reanimated/.test(text);

function quickly(text, file) {
  const kind = path.extname(file).replace(/^\.[cm]/, ".");
  return transformSync(text, {
    // With an .mjs name, the compiler would load other packages as Node does.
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
      // Jest doesn't support import().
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
