// Runs first in each command, since an older Node can't even read the rest of it.
const { engines } = require("../package.json");
const given = process.versions.node.split(".").map(Number);

/** `range` is like "^20.19.4" or ">=25.0.0". */
function allows(range) {
  const wanted = range.match(/\d+/g).map(Number);
  const first = given.findIndex((number, index) => number !== wanted[index]);
  if (first === -1) return true;
  return given[first] > wanted[first] && (first > 0 || range.startsWith(">="));
}

// The bundler's own range, which is the strictest of all packages.
if (!engines.node.split(" || ").some(allows)) {
  console.error(
    `\nLumaro doesn't run on Node ${process.versions.node}. Please install the newest Node 24 from https://nodejs.org.`,
  );
  process.exit(1);
}
