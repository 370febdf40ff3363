// npm run phones -- NAME: runs the phone app's journeys of that name in Node, as Android and as iOS.
// A system can be named too: npm run phones -- sign-in ios
import { spawnSync } from "node:child_process";
import path from "node:path";
import { findJourneys, installPackages, root } from "./setup.mjs";

const systems = ["android", "ios"];
const given = process.argv.slice(2);
const named = given.filter((word) => systems.includes(word));
const words = given.filter((word) => !systems.includes(word));
findJourneys("phone/journeys", ".test.ts", words);
installPackages();

const result = spawnSync(
  process.execPath,
  [
    path.join(root, "node_modules/jest/bin/jest.js"),
    "--config=phone/jest.config.mjs",
    "--selectProjects",
    ...(named.length > 0 ? named : systems),
    "--testPathPattern",
    words.join("|"),
  ],
  { cwd: root, stdio: "inherit" },
);
process.exit(result.status ?? 1);
