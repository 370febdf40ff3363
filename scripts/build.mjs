// Builds the web app when its sources have changed since the last build.
import { spawnSync } from "node:child_process";
import { createHash } from "node:crypto";
import {
  cpSync,
  existsSync,
  mkdirSync,
  readFileSync,
  readdirSync,
  renameSync,
  rmSync,
  statSync,
  writeFileSync,
} from "node:fs";
import path from "node:path";
import { pathToFileURL } from "node:url";
import { root, say, stop } from "./setup.mjs";
import { finishWebPages } from "./webPages.mjs";

/** Settings of a build that talks to the local server. Without a base address the app uses the page's own origin. */
const localSettings = {
  EXPO_PUBLIC_ENV: "Development",
  EXPO_PUBLIC_API_TOKEN: "00000000-0000-4000-8000-000000000001",
  EXPO_PUBLIC_API_BASE_URL: "",
  // The local server's hubs can redirect to another port.
  EXPO_PUBLIC_WEB_HOSTS: "https: http://127.0.0.1:*",
};

export const buildEnvironment = (target) => ({
  ...localSettings,
  ...Object.fromEntries(
    Object.entries(process.env).filter(([name]) => name.startsWith("EXPO_PUBLIC_")),
  ),
  EXPO_PUBLIC_TARGET: target,
});

const sources = [
  "src",
  "public",
  "scripts/build.mjs",
  "scripts/webPages.mjs",
  "index.ts",
  "app.json",
  "app.config.js",
  "babel.config.js",
  "metro.config.js",
  "package-lock.json",
];

/** A hash of the settings and of the content of these files and folders. */
export function fingerprint(settings, files) {
  const hash = createHash("sha256").update(JSON.stringify(settings));
  const visit = (file) => {
    const full = path.join(root, file);
    if (!existsSync(full)) return;
    if (statSync(full).isDirectory())
      for (const name of readdirSync(full).sort()) visit(path.join(file, name));
    else if (!/\.test\.tsx?$/.test(file)) hash.update(file).update(readFileSync(full));
  };
  files.forEach(visit);
  return hash.digest("hex");
}

/** Runs the bundler for the project in `from`; `platform` is web, android or ios. */
export function exportBundle(platform, folder, settings, from = root) {
  const result = spawnSync(
    process.execPath,
    [
      path.join(root, "node_modules/expo/bin/cli"),
      "export",
      "--platform",
      platform,
      "--output-dir",
      folder,
    ],
    {
      cwd: from,
      encoding: "utf8",
      maxBuffer: 64e6,
      env: {
        ...process.env,
        ...settings,
        EXPO_OFFLINE: "1",
        EXPO_NO_TELEMETRY: "1",
        EXPO_NO_DOTENV: "1",
        CI: "1",
        NODE_ENV: "production",
      },
    },
  );
  if (result.status !== 0) {
    console.error(result.stdout, result.stderr);
    stop(`The ${platform} bundle could not be built: see the lines above.`);
  }
}

function isRunning(processId) {
  try {
    return process.kill(processId, 0);
  } catch {
    return false;
  }
}

/** A folder for this build only, since another terminal may be building, too. Removes what interrupted builds left. */
function freshFolder(folder) {
  const started = `${folder}.new-`;
  const parent = path.dirname(folder);
  mkdirSync(parent, { recursive: true });
  for (const name of readdirSync(parent)) {
    const full = path.join(parent, name);
    if (full.startsWith(started) && !isRunning(Number(full.slice(started.length))))
      rmSync(full, { recursive: true, force: true });
  }
  return started + process.pid;
}

/** Copies the scripts and pictures of former releases, which pages that are still open load. */
function keepFormerFiles(folder, fresh) {
  for (const name of ["_expo", "assets"])
    if (existsSync(path.join(folder, name)))
      cpSync(path.join(folder, name), path.join(fresh, name), { recursive: true, force: false });
}

/** Builds into the folder, unless its content is up to date. */
export function buildWebInto(folder, settings, { keepsFormerFiles = false } = {}) {
  const mark = path.join(folder, ".fingerprint");
  const now = fingerprint(settings, sources);
  if (existsSync(mark) && readFileSync(mark, "utf8") === now) return;
  say("Building the app …");
  // The old build stays in use until the new one is complete.
  const fresh = freshFolder(folder);
  exportBundle("web", fresh, settings);
  finishWebPages(fresh, settings);
  if (keepsFormerFiles) keepFormerFiles(folder, fresh);
  writeFileSync(path.join(fresh, ".fingerprint"), now);
  rmSync(folder, { recursive: true, force: true });
  renameSync(fresh, folder);
}

/** Returns the folder of the built web app. `target` "android" builds the phone app for the browser. */
export function buildWeb(target = "web") {
  const folder = path.join(root, "dist", target === "web" ? "web" : "phone");
  buildWebInto(folder, buildEnvironment(target));
  return folder;
}

// `node scripts/build.mjs android` builds beside other work and prints the folder.
if (import.meta.url === pathToFileURL(process.argv[1] ?? "").href)
  console.log(buildWeb(process.argv[2]));
