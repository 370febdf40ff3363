// npm run phone -- android: builds the app for a phone or emulator that talks to the local server of `npm start`.
import { spawnSync } from "node:child_process";
import path from "node:path";
import { installPackages, root, stop } from "./setup.mjs";

const [platform = "android"] = process.argv.slice(2);
if (platform !== "android" && platform !== "ios")
  stop(`Say android or ios, not "${platform}": npm run phone -- android`);

installPackages();
const { buildEnvironment } = await import("./build.mjs");
const port = process.env.PORT ?? "5080";

// The server answers this computer alone, and a phone on its cable counts as that once the port is led back.
if (platform === "android") {
  const { error } = spawnSync("adb", ["reverse", `tcp:${port}`, `tcp:${port}`]);
  if (error)
    stop(
      "There is no adb: install the Android tools (Android Studio brings them), set ANDROID_HOME to their folder, and put its platform-tools into PATH.",
    );
} else if (process.platform !== "darwin") stop("The iOS app is built on a Mac, with Xcode.");

const result = spawnSync(
  process.execPath,
  [path.join(root, "node_modules/expo/bin/cli"), `run:${platform}`],
  {
    cwd: root,
    stdio: "inherit",
    env: {
      ...process.env,
      ...buildEnvironment(platform),
      EXPO_PUBLIC_API_BASE_URL: process.env.EXPO_PUBLIC_API_BASE_URL ?? `http://localhost:${port}`,
      EXPO_NO_TELEMETRY: "1",
    },
  },
);
process.exit(result.status ?? 1);
