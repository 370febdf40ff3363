// npm run journeys -- NAME: builds what is out of date and runs the browser journeys of that name.
import { spawnSync } from "node:child_process";
import path from "node:path";
import { browser, installPackages, root } from "./setup.mjs";

installPackages();
const chromium = await browser();
const { buildWeb } = await import("./build.mjs");
const result = spawnSync(
  process.execPath,
  [path.join(root, "node_modules/@playwright/test/cli.js"), "test", ...process.argv.slice(2)],
  {
    cwd: root,
    stdio: "inherit",
    env: {
      ...process.env,
      CHROMIUM: chromium,
      WEB_ROOT: buildWeb("web"),
      PHONE_ROOT: buildWeb("android"),
    },
  },
);
process.exit(result.status ?? 1);
