// npm run journeys -- NAME: builds what is out of date and runs the browser journeys of that name.
import { spawnSync } from "node:child_process";
import { readFileSync } from "node:fs";
import path from "node:path";
import { browser, findJourneys, installPackages, root } from "./setup.mjs";

const given = process.argv.slice(2);
const named = findJourneys("e2e", ".spec.ts", given);
installPackages();
const chromium = await browser();
const { buildWeb } = await import("./build.mjs");

/** Few journeys need the phone app, and building it takes as long as the web app. */
const needPhone = named.some((journey) =>
  readFileSync(path.join(root, "e2e", journey), "utf8").includes('build: "phone"'),
);

const result = spawnSync(
  process.execPath,
  [path.join(root, "node_modules/@playwright/test/cli.js"), "test", ...given],
  {
    cwd: root,
    stdio: "inherit",
    env: {
      ...process.env,
      CHROMIUM: chromium,
      WEB_ROOT: buildWeb("web"),
      ...(needPhone && { PHONE_ROOT: buildWeb("android") }),
    },
  },
);
process.exit(result.status ?? 1);
