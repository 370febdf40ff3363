// The phone app's native projects, which `npm run phone` and `npm run release` write anew from app.json.
import { spawnSync } from "node:child_process";
import { existsSync, readFileSync, writeFileSync } from "node:fs";
import path from "node:path";
import { fingerprint } from "./build.mjs";
import { root, stop } from "./setup.mjs";

/** Writes the project anew, replacing the existing one. */
export function writeNativeProject(platform, environment, options = []) {
  const { status } = spawnSync(
    process.execPath,
    [
      path.join(root, "node_modules/expo/bin/cli"),
      "prebuild",
      "--clean",
      "--platform",
      platform,
      ...options,
    ],
    {
      cwd: root,
      stdio: "inherit",
      // "CI" replaces the existing project without asking.
      env: { ...process.env, ...environment, EXPO_NO_TELEMETRY: "1", CI: "1" },
    },
  );
  if (status !== 0) stop(`The ${platform} project could not be written: see the lines above.`);
  // CocoaPods writes this file last. Expo doesn't report it if that fails.
  if (platform === "ios" && !existsSync(path.join(root, "ios/Pods/Manifest.lock")))
    stop(
      process.platform === "darwin"
        ? "The iOS project isn't ready, since CocoaPods failed: see the lines above."
        : "The iOS project isn't ready: it is finished and built on a Mac, so run this there.",
    );
}

/** Writes the project for the local server, unless the existing one is up to date. */
export function prepareLocalProject(platform, settings) {
  // A release's project has no such mark.
  const mark = path.join(root, platform, ".made-from");
  const now = fingerprint(settings, [
    "app.json",
    "app.config.js",
    "google-services.json",
    "scripts/iosScenes.cjs",
    "src/account/sso/redirectAddresses.ts",
    "src/resources/images",
    "modules",
    "package-lock.json",
  ]);
  if (existsSync(mark) && readFileSync(mark, "utf8") === now) return;
  writeNativeProject(platform, settings);
  writeFileSync(mark, now);
}
