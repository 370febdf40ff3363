// npm run release -- web: builds what is handed to users, with the settings of .env.production.
import { existsSync, readFileSync } from "node:fs";
import path from "node:path";
import { parseEnv } from "node:util";
import { installPackages, root, stop } from "./setup.mjs";

const [platform = "web", ...further] = process.argv.slice(2);
if (!["web", "android", "ios"].includes(platform))
  stop(`Say web, android or ios, not "${platform}": npm run release -- web`);

installPackages();
const { buildWebInto } = await import("./build.mjs");
const { writeNativeProject } = await import("./nativeProject.mjs");
const { default: releaseSettings } = await import("./releaseSettings.cjs");

/** The environment overrides the file, so that a build machine doesn't need one. */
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
  return { settings, buildNumber: given.BUILD_NUMBER || minutesSince2020() };
}

/** Stores accept a release only if its number is higher than the last one's. */
const minutesSince2020 = () => String(Math.floor((Date.now() - Date.UTC(2020)) / 60_000));
/** The highest number that Android's store accepts. */
const HIGHEST_BUILD_NUMBER = 2_100_000_000;

/** The version that users see. */
const { version } = JSON.parse(readFileSync(path.join(root, "app.json"), "utf8")).expo;

function releaseWeb(settings) {
  const folder = path.join(root, "dist/release");
  // Built like the app that the journeys test. The bundler's option for removing unused exports also removes used ones.
  buildWebInto(folder, { ...settings, EXPO_PUBLIC_TARGET: "web" }, { keepsFormerFiles: true });
  console.log(`
Version ${version} for the web lies in ${folder}

Any web server will do, over https:
- An address that has no file is answered with index.html and status 200, but below /_expo and /assets with 404.
- Browsers may keep what lies in those two for ever, and ask for all else each time.
- The header "Content-Security-Policy: frame-ancestors 'none'" keeps other sites from showing the app inside theirs.
- It compresses scripts, too: on a slow line the first start else takes twice as long.
- Pages that are still open fetch the former releases' files, so these stay on the server. The folder holds them, too,
  unless it was built in a fresh clone.

Other servers allow requests from the page's address:
- The backend allows them with credentials and the headers Api-Version, App-Version, Device-Key, ukey, Authorization,
  Organization-Id, Live-Translate-Client-Session-Id, Content-Type, X-Requested-With and X-SignalR-User-Agent.
- With "Access-Control-Max-Age: 7200" it doesn't have to allow each translation anew, which costs time.
- The search allows the first five of these headers. Hosts of files need none, those of offline models Range.
The backend's hubs take access tokens in the address: its proxy keeps them out of the logs.
`);
}

/** Writes the native project. Building it needs the platform's own tools and a signature. */
function releasePhone(settings, buildNumber) {
  if (!/^[1-9]\d*$/.test(buildNumber) || Number(buildNumber) > HIGHEST_BUILD_NUMBER)
    stop(
      `BUILD_NUMBER must be a whole number from 1 to ${HIGHEST_BUILD_NUMBER}, not "${buildNumber}".`,
    );
  writeNativeProject(
    platform,
    { ...settings, NODE_ENV: "production", BUILD_NUMBER: buildNumber },
    further,
  );
  console.log(
    `\nThe ${platform} project is ready: version ${version}, build ${buildNumber}. Build it with your signature:\n\n${next[platform]}\n`,
  );
}

const next = {
  android: `  cd android && NODE_ENV=production ./gradlew bundleRelease \\
    -Dorg.gradle.jvmargs="-Xmx4g -XX:MaxMetaspaceSize=1g" \\
    -Pandroid.injected.signing.store.file=FILE -Pandroid.injected.signing.store.password=PASSWORD \\
    -Pandroid.injected.signing.key.alias=NAME -Pandroid.injected.signing.key.password=PASSWORD

It takes JDK 17 and the Android tools. The first build downloads what else it needs.`,
  ios: "  open ios/*.xcworkspace    # then Product > Archive",
};
const { settings, buildNumber } = readSettings();
if (platform === "web") releaseWeb(settings);
else releasePhone(settings, buildNumber);
