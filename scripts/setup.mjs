// What a fresh machine needs. Plain Node without packages, since nothing may be installed yet.
import { execFileSync, spawnSync } from "node:child_process";
import { existsSync, readFileSync, readdirSync } from "node:fs";
import { createServer } from "node:net";
import path from "node:path";

export const root = path.resolve(import.meta.dirname, "..");

/** Ends the command with one sentence that says what is missing. */
export function stop(sentence) {
  console.error(`\n${sentence}`);
  process.exit(1);
}

export function say(sentence) {
  console.log(`› ${sentence}`);
}

/** Resolves with the error code if a port can't be used. */
const portError = (port) =>
  new Promise((answer) => {
    const probe = createServer();
    probe.once("error", ({ code }) => answer(code));
    probe.listen(port, "127.0.0.1", () => probe.close(() => answer(undefined)));
  });

/** The port in PORT, or 5080. Ends the command if it isn't free, or if the next one is needed and isn't. */
export async function givenPort(command, needed = 1) {
  const port = Number(process.env.PORT || 5080);
  if (!Number.isInteger(port) || port < 1 || port + needed > 65536)
    stop(`PORT must be a number from 1 to ${65536 - needed}, not "${process.env.PORT}".`);
  for (let wanted = port; wanted < port + needed; wanted++) {
    const code = await portError(wanted);
    if (code === "EACCES")
      stop(`Port ${wanted} may not be used: choose one above 1023 with PORT=5080 ${command}.`);
    if (code)
      stop(
        `Port ${wanted} is taken: stop what uses it, or choose another one with PORT=${port + 10} ${command}.`,
      );
  }
  return port;
}

/** Whether node_modules has the packages of the lock file. */
function packagesFit() {
  const read = (file) => JSON.parse(readFileSync(path.join(root, file), "utf8")).packages;
  try {
    const installed = read("node_modules/.package-lock.json");
    return Object.entries(read("package-lock.json")).every(
      ([folder, { version, optional, peer }]) =>
        !folder || optional || peer || installed[folder]?.version === version,
    );
  } catch {
    return false;
  }
}

/** Installs the packages if some are missing or have another version. */
export function installPackages() {
  if (packagesFit()) return;
  say("Installing the packages, which takes about a minute the first time …");
  const npm = process.platform === "win32" ? "npm.cmd" : "npm";
  const result = spawnSync(npm, ["ci", "--no-audit", "--no-fund", "--loglevel=error"], {
    cwd: root,
    stdio: "inherit",
    shell: process.platform === "win32",
  });
  if (result.status !== 0)
    stop("The packages could not be installed: see the lines above, and check the network.");
}

/**
 * The journeys that match the given words, as the test runners do, or all without a match. Ends the command if there
 * are only words and none matches.
 */
export function findJourneys(folder, ending, words) {
  const journeys = readdirSync(path.join(root, folder)).filter((name) => name.endsWith(ending));
  const named = journeys.filter((name) =>
    words.some((word) =>
      new RegExp(word.replace(/(:\d+)+$/, ""), "i").test(path.join(root, folder, name)),
    ),
  );
  if (named.length > 0) return named;
  // With an option, a word may be its value.
  if (words.length > 0 && !words.some((word) => word.startsWith("-")))
    stop(
      `No journey is called "${words.join(" ")}". There are: ${journeys.map((name) => name.slice(0, -ending.length)).join(", ")}.`,
    );
  return journeys;
}

function onPath(names) {
  for (const name of names) {
    for (const folder of (process.env.PATH ?? "").split(path.delimiter)) {
      const file = path.join(folder, name);
      if (folder && existsSync(file)) return file;
    }
  }
  return undefined;
}

/** The headless shell comes first: it draws no window, which halves the work of a journey. */
const findBrowser = () =>
  process.env.CHROMIUM ??
  onPath([
    "chromium-headless-shell",
    "chromium",
    "chromium-browser",
    "google-chrome-stable",
    "google-chrome",
  ]);

async function downloadedBrowser() {
  const { chromium } = await import("@playwright/test");
  const file = chromium.executablePath();
  return file && existsSync(file) ? file : undefined;
}

/** The browser for the journeys. Installs one if there is none. */
export async function browser() {
  const found = findBrowser() ?? (await downloadedBrowser());
  if (found) return found;
  if (existsSync("/etc/debian_version") && process.getuid?.() === 0) {
    say("Installing the browser for the tests, which takes about a minute …");
    const run = (...args) =>
      spawnSync("apt-get", args, {
        stdio: ["ignore", "ignore", "inherit"],
        env: { ...process.env, DEBIAN_FRONTEND: "noninteractive" },
      }).status === 0;
    run("update", "-qq");
    for (const name of ["chromium-headless-shell", "chromium"])
      if (run("install", "-y", "-qq", "--no-install-recommends", name) && findBrowser())
        return findBrowser();
  } else {
    say("Downloading the browser for the tests …");
    try {
      execFileSync(
        process.execPath,
        [path.join(root, "node_modules/@playwright/test/cli.js"), "install", "chromium"],
        { stdio: "inherit" },
      );
    } catch {
      // Reported below.
    }
    const downloaded = await downloadedBrowser();
    if (downloaded) return downloaded;
  }
  return stop(
    "No browser is to be had for the journeys: install Chromium or Chrome, or name one in the variable CHROMIUM.",
  );
}
