// npm run phone -- android: builds the app for a phone or emulator that talks to the local server of `npm start`.
import { spawnSync } from "node:child_process";
import path from "node:path";
import { installPackages, root, say, stop } from "./setup.mjs";

const [platform = "android"] = process.argv.slice(2);
if (platform !== "android" && platform !== "ios")
  stop(`Say android or ios, not "${platform}": npm run phone -- android`);
if (platform === "ios" && process.platform !== "darwin")
  stop("The iOS app is built on a Mac, with Xcode.");

installPackages();
const { buildEnvironment } = await import("./build.mjs");
const { prepareLocalProject } = await import("./nativeProject.mjs");
const { forwardServerPort } = await import("./androidPhone.mjs");
const port = process.env.PORT ?? "5080";

if (platform === "android") await forwardServerPort(port);
else say("It runs in the simulator: an iPhone can't reach the server on this computer.");

const settings = buildEnvironment(platform);
prepareLocalProject(platform, settings);
const result = spawnSync(
  process.execPath,
  [path.join(root, "node_modules/expo/bin/cli"), `run:${platform}`],
  {
    cwd: root,
    stdio: "inherit",
    env: {
      ...process.env,
      ...settings,
      EXPO_PUBLIC_API_BASE_URL: process.env.EXPO_PUBLIC_API_BASE_URL ?? `http://localhost:${port}`,
      EXPO_NO_TELEMETRY: "1",
    },
  },
);
process.exit(result.status ?? 1);
