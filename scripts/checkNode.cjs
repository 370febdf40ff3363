// Runs before anything else of a command: an older Node can't even read the rest of it.
const [major, minor] = process.versions.node.split(".").map(Number);
if (major < 20 || (major === 20 && minor < 19)) {
  console.error(`\nLumaro needs Node 20.19 or newer; this is ${process.versions.node}.`);
  process.exit(1);
}
