// The phone app in Node, once as Android and once as iOS: see phone/README.md.
import { createRequire } from "node:module";
import path from "node:path";
import { buildEnvironment } from "../scripts/build.mjs";
import { root } from "../scripts/setup.mjs";

/**
 * An ES module has no require of its own, and metro.config.js is loaded below for what it does to
 * process.env.
 */
const require = createRequire(import.meta.url);
const here = path.join(root, "phone");

// The phones' bundler adds settings of its own.
require("../metro.config.js");

/**
 * Builds the project of one system. Extensions go from the special to the general: for "ios" the
 * list starts with ios.ts, then native.ts, then plain ts, so x.ios.ts is preferred to x.ts. The
 * ignore pattern names the other system, so files.android.test.ts runs in the Android project
 * alone, while a name without a system runs in both.
 */
const phoneLike = (system) => {
  const settings = buildEnvironment(system);
  return {
    rootDir: root,
    displayName: system,
    cacheDirectory: path.join(root, ".cache/phone"),
    roots: [here],
    testMatch: [`${here}/journeys/**/*.test.ts`],
    testPathIgnorePatterns: [`\\.${system === "ios" ? "android" : "ios"}\\.test\\.ts$`],
    testEnvironment: path.join(here, "machine/environment.cjs"),
    resolver: path.join(here, "machine/resolver.cjs"),
    haste: { defaultPlatform: system, platforms: [system, "native"] },
    moduleFileExtensions: [system, "native", ""].flatMap((kind) =>
      ["ts", "tsx", "mjs", "js", "jsx", "json", "cjs"].map((end) =>
        kind ? `${kind}.${end}` : end,
      ),
    ),
    transform: {
      "\\.[cm]?[jt]sx?$": [path.join(here, "machine/transform.cjs"), { system }],
      "\\.(png|jpe?g|gif|webp|svg|wav|mp3|m4a|ttf|otf)$": path.join(here, "machine/assets.cjs"),
    },
    transformIgnorePatterns: ["/node_modules/@babel/runtime/", "/node_modules/node-sqlite3-wasm/"],
    globals: { phoneSystem: system, phoneSettings: settings },
    setupFiles: [path.join(here, "machine/views.js")],
  };
};

/**
 * testTimeout stands here because Jest takes it for the whole run, not for a project.
 */
export default {
  rootDir: root,
  testTimeout: 180_000,
  projects: [phoneLike("android"), phoneLike("ios")],
};
