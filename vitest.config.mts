import path from "node:path";
import { transformAsync } from "@babel/core";
import { defineConfig, type Plugin } from "vitest/config";

/** Marks worklets in files that use reanimated, as the app's bundler does. */
function worklets(): Plugin {
  return {
    name: "worklets",
    enforce: "pre",
    async transform(code, id) {
      const file = id.split("?")[0] ?? id;
      if (!/\.[jt]sx?$/.test(file) || !/react-native-reanimated|react-native-worklets/.test(code))
        return null;
      if (
        file.includes("/node_modules/") &&
        !/@gorhom|react-native-reanimated\/|react-native-worklets\//.test(file)
      )
        return null;
      const result = await transformAsync(code, {
        filename: file,
        babelrc: false,
        configFile: false,
        parserOpts: {
          plugins:
            file.endsWith("x") || file.endsWith(".js") ? ["jsx", "typescript"] : ["typescript"],
        },
        plugins: ["react-native-worklets/plugin"],
        sourceMaps: true,
      });
      return result?.code ? { code: result.code, map: result.map } : null;
    },
  };
}

/** Reanimated loads the web layer's style functions with `require`, which modules lack here. */
const webStyles: Plugin = {
  name: "reanimated-web-styles",
  enforce: "pre",
  load(id) {
    if (!/react-native-reanimated\/.*\/webUtils\.web\.js/.test(id)) return null;
    return `
      export { default as createReactDOMStyle } from "react-native-web/dist/exports/StyleSheet/compiler/createReactDOMStyle";
      export { createTransformValue, createTextShadowValue } from "react-native-web/dist/exports/StyleSheet/preprocess";`;
  },
};

const alias = [
  { find: /^#\//, replacement: `${path.resolve(import.meta.dirname, "src")}/` },
  { find: /^react-native$/, replacement: "react-native-web" },
];

/** Rendering takes long on a busy machine. */
const testTimeout = 20_000;

/** On a busy machine a second try distinguishes a late response from a wrong one. */
const retry = process.env.CI ? 2 : 0;

const app = {
  plugins: [worklets(), webStyles],
  define: { __DEV__: "true", "process.env.EXPO_OS": '"web"' },
  resolve: {
    alias,
    extensions: [
      ".web.tsx",
      ".web.ts",
      ".tsx",
      ".ts",
      ".web.mjs",
      ".web.js",
      ".mjs",
      ".js",
      ".json",
    ],
    mainFields: ["module", "browser", "main"],
  },
};

const appTest = { retry, testTimeout, server: { deps: { inline: true as const } } };

export default defineConfig({
  test: {
    projects: [
      {
        ...app,
        test: {
          ...appTest,
          name: "views",
          include: ["src/**/*.test.tsx"],
          environment: "jsdom",
          setupFiles: ["./vitest.setup.ts", "./vitest.views.ts"],
        },
      },
      {
        ...app,
        test: {
          ...appTest,
          name: "rules",
          include: ["src/**/*.test.ts"],
          environment: "node",
          setupFiles: ["./vitest.setup.ts"],
        },
      },
      {
        resolve: { alias: alias.slice(0, 1) },
        test: {
          name: "server",
          retry,
          testTimeout,
          include: ["server/**/*.test.ts", "scripts/**/*.test.ts"],
          environment: "node",
        },
      },
    ],
  },
});
