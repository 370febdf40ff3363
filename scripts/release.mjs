// npm run release -- web: builds what is handed to users, with the settings of .env.production.
import { spawnSync } from "node:child_process";
import { existsSync, readFileSync } from "node:fs";
import path from "node:path";
import { parseEnv } from "node:util";
import { installPackages, root, stop } from "./setup.mjs";

const [platform = "web", ...further] = process.argv.slice(2);
if (!["web", "android", "ios"].includes(platform))
  stop(`Say web, android or ios, not "${platform}": npm run release -- web`);

installPackages();
const { buildWebInto } = await import("./build.mjs");
const { default: releaseSettings } = await import("./releaseSettings.cjs");

/** The environment counts more than the file, so that a build machine needs none. */
function readSettings() {
  const file = path.join(root, ".env.production");
  const given = {
    ...(existsSync(file) && parseEnv(readFileSync(file, "utf8"))),
    ...process.env,
  };
  const settings = Object.fromEntries(
    Object.entries(given).filter(([name]) => name.startsWith("EXPO_PUBLIC_")),
  );
  try {
    releaseSettings.checkReleaseSettings({ ...settings, NODE_ENV: "production" });
  } catch (error) {
    stop(`${error.message}\nSettings stand in .env.production, a filled-in copy of .env.example.`);
  }
  return settings;
}

function releaseWeb(settings) {
  const folder = path.join(root, "dist/release");
  // Built as the journeys try it. The bundler's switch for leaving out unused exports also leaves out used ones.
  buildWebInto(folder, { ...settings, EXPO_PUBLIC_TARGET: "web" });
  console.log(`
The web release lies in ${folder}

Any web server will do, over https:
- An address that has no file is answered with index.html and status 200, but below /_expo and /assets with 404.
- Browsers may keep what lies in those two for ever, and ask for all else each time.
- The header "Content-Security-Policy: frame-ancestors 'none'" keeps other sites from showing the app inside theirs.
- The former release's files stay there for some days: pages that are still open fetch from them.
The backend allows requests from the page's address, with credentials.
`);
}

/** Writes the native project. Building it takes the platform's own tools and the maker's signature. */
function releasePhone(settings) {
  const { status } = spawnSync(
    process.execPath,
    [
      path.join(root, "node_modules/expo/bin/cli"),
      "prebuild",
      "--clean",
      "--platform",
      platform,
    ].concat(further),
    {
      cwd: root,
      stdio: "inherit",
      // "CI" keeps it from asking whether the project, which is generated, may be replaced.
      env: { ...process.env, ...settings, NODE_ENV: "production", EXPO_NO_TELEMETRY: "1", CI: "1" },
    },
  );
  if (status !== 0) stop(`The ${platform} project could not be written: see the lines above.`);
  console.log(
    `\nThe ${platform} project is ready. Build it with your signature:\n\n${next[platform]}\n`,
  );
}

const next = {
  android: `  cd android && NODE_ENV=production ./gradlew bundleRelease \\
    -Pandroid.injected.signing.store.file=FILE -Pandroid.injected.signing.store.password=PASSWORD \\
    -Pandroid.injected.signing.key.alias=NAME -Pandroid.injected.signing.key.password=PASSWORD`,
  ios: "  open ios/*.xcworkspace    # then Product > Archive",
};
const settings = readSettings();
if (platform === "web") releaseWeb(settings);
else releasePhone(settings);
