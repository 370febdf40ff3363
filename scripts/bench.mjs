// npm run bench: measures start, blocked time and size. It only prints figures. `-- --keep` stores the size for later
// comparisons.
import { spawnSync } from "node:child_process";
import path from "node:path";
import { browser, installPackages, root, say } from "./setup.mjs";

installPackages();
// Conversations in simulated time need no build: `-- ward`, or `-- ward "hands-free;silent|alarms"` for some of them.
if (process.argv[2] === "ward") {
  const vitest = path.join(root, "node_modules/vitest/vitest.mjs");
  const { status } = spawnSync(
    process.execPath,
    [vitest, "run", "--config", "bench/ward/vitest.config.mts"],
    { cwd: root, stdio: "inherit", env: { ...process.env, WARD: process.argv[3] ?? "" } },
  );
  process.exit(status ?? 1);
}
const chromium = await browser();
const { buildWeb, exportBundle } = await import("./build.mjs");
const webRoot = buildWeb("web");
const phoneRoot = buildWeb("android");

say("Building almost empty apps to compare with …");
/** EXPO_PUBLIC_FIRST_SCREEN_ONLY among the settings leaves out the packages of later screens. */
function buildEmpty(name, settings = {}) {
  const folder = path.join(root, "dist", name);
  exportBundle("web", folder, settings, path.join(root, "bench/empty"));
  return folder;
}
// The second has the packages of the first screen only.
const emptyRoot = buildEmpty("empty");
const emptiestRoot = buildEmpty("emptiest", { EXPO_PUBLIC_FIRST_SCREEN_ONLY: "1" });

const { status } = spawnSync(
  process.execPath,
  ["--import", "tsx", path.join(root, "bench/main.mts"), ...process.argv.slice(2)],
  {
    cwd: root,
    stdio: "inherit",
    env: {
      ...process.env,
      CHROMIUM: chromium,
      WEB_ROOT: webRoot,
      PHONE_ROOT: phoneRoot,
      EMPTY_ROOT: emptyRoot,
      EMPTIEST_ROOT: emptiestRoot,
    },
  },
);
process.exit(status ?? 1);
