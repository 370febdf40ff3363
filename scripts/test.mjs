// npm test: everything that must pass, ending with one line of counts.
import { spawn } from "node:child_process";
import { mkdirSync, readFileSync, rmSync } from "node:fs";
import path from "node:path";
import { browser, installPackages, root, say } from "./setup.mjs";

const started = Date.now();
installPackages();
const chromium = await browser();
const results = path.join(root, "test-results");
rmSync(results, { recursive: true, force: true });
mkdirSync(results, { recursive: true });

const bin = (file) => path.join(root, "node_modules", file);
let passed = 0;
let failed = 0;

/** What failed, with the end of its output. It is printed again after everything else. */
const failures = [];

/** Runs a tool of this project. Prints its output if it fails, or at once with `show`. */
function run(name, args, { env = {}, show = false } = {}) {
  const begun = Date.now();
  return new Promise((done) => {
    const child = spawn(process.execPath, args, {
      cwd: root,
      env: { ...process.env, ...(process.stdout.isTTY && { FORCE_COLOR: "1" }), ...env },
      stdio: ["ignore", "pipe", "pipe"],
    });
    let output = "";
    for (const stream of [child.stdout, child.stderr])
      stream.setEncoding("utf8").on("data", (text) => {
        output += text;
        if (show) process.stdout.write(text);
      });
    child.on("close", (code) => {
      if (code !== 0 && !show) console.log(output);
      if (code !== 0) failures.push({ name, end: output.trimEnd().split("\n").slice(-80) });
      say(
        `${name}: ${code === 0 ? "good" : "FAILED"} (${((Date.now() - begun) / 1000).toFixed(1)} s)`,
      );
      done(code === 0);
    });
  });
}

const check = async (name, args, options) =>
  (await run(name, args, options)) ? passed++ : failed++;

/** Adds up the counts of a report. A run without a report counts as failed. */
function count(file, read, good) {
  try {
    const [ok, bad] = read(JSON.parse(readFileSync(path.join(results, file), "utf8")));
    passed += ok;
    failed += bad;
    if (!good && bad === 0) failed++;
  } catch {
    failed++;
  }
}

const tsc = bin("typescript/bin/tsc");
await Promise.all([
  ...["", ".android", ".ios", ".phone", ".node"].map((kind) =>
    check(`Types${kind || ".web"}`, [tsc, "--noEmit", "-p", `tsconfig${kind}.json`]),
  ),
  check("Lint", [path.join(root, "scripts/lint.mjs")]),
  check("Format", [bin("oxfmt/bin/oxfmt"), "--check"]),
]);

/** These mostly wait, so they run in parallel with everything else. */
async function phoneJourneys(name, workers, pattern) {
  const good = await run(`Phone journeys, ${name}`, [
    bin("jest/bin/jest.js"),
    "--config=phone/jest.config.mjs",
    `--maxWorkers=${workers}`,
    `--testPathPattern=${pattern}`,
    "--json",
    `--outputFile=${path.join(results, `phones-${name}.json`)}`,
  ]);
  count(`phones-${name}.json`, (report) => [report.numPassedTests, report.numFailedTests], good);
}
// The first journey on each system compiles the app for all others, which would otherwise each do it.
const phones = phoneJourneys("first", 2, "first-start").then(() =>
  phoneJourneys("others", 5, "journeys/(?!first-start)"),
);

/** Both apps are built while the unit tests run; one that can't be built ends the run below. */
const build = (target) =>
  check(`App for ${target}`, [path.join(root, "scripts/build.mjs"), target]);
const [unit] = await Promise.all([
  run(
    "Unit tests",
    [
      bin("vitest/vitest.mjs"),
      "run",
      // Leaves room for the builds, which take longer and which the browser journeys wait for.
      "--maxWorkers=4",
      "--reporter=default",
      "--reporter=json",
      `--outputFile.json=${path.join(results, "unit.json")}`,
    ],
    { show: true },
  ),
  build("web"),
  build("android"),
]);
count("unit.json", (report) => [report.numPassedTests, report.numFailedTests], unit);

const { buildWeb } = await import("./build.mjs");
const journeys = await run(
  "Browser journeys",
  [bin("@playwright/test/cli.js"), "test", "--workers=6"],
  {
    show: true,
    env: {
      CHROMIUM: chromium,
      WEB_ROOT: buildWeb("web"),
      PHONE_ROOT: buildWeb("android"),
      PLAYWRIGHT_JSON_OUTPUT_NAME: path.join(results, "journeys.json"),
    },
  },
);
count("journeys.json", ({ stats }) => [stats.expected + stats.flaky, stats.unexpected], journeys);

await phones;

for (const { name, end } of failures) console.log(`\n${name} FAILED:\n${end.join("\n")}\n`);
say(`All of it took ${Math.round((Date.now() - started) / 1000)} s.`);
console.log(`${passed} passed, ${failed} failed`);
process.exit(failed === 0 ? 0 : 1);
