import path from "node:path";
import { defineConfig } from "vitest/config";
import app from "../../vitest.config.mts";

const [, rules] = app.test!.projects as { test: object }[];

export default defineConfig({
  ...rules,
  root: path.resolve(import.meta.dirname, "../.."),
  test: { ...rules!.test, name: "ward", environment: "jsdom", include: ["bench/ward/*.test.ts"] },
});
