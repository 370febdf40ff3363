// npm start: everything a newcomer needs to try the app.
import { spawn } from "node:child_process";
import path from "node:path";
import { givenPort, installPackages, root } from "./setup.mjs";

/**
 * The port is tested before the slow install and build, so a taken one ends the command at once.
 */
const port = await givenPort("npm start");
installPackages();
/**
 * Imported here because a static import would be loaded before `installPackages` has run.
 */
const { buildWeb } = await import("./build.mjs");
const phone = process.argv.includes("--phone");
const webRoot = buildWeb(phone ? "android" : "web");

const server = spawn(process.execPath, ["--import", "tsx", path.join(root, "server/main.ts")], {
  cwd: root,
  stdio: "inherit",
  env: { ...process.env, PORT: String(port), WEB_ROOT: webRoot, GUIDE: `http://localhost:${port}` },
});
// Passes the signal on and stays alive; the server's own exit then ends this process.
for (const signal of ["SIGINT", "SIGTERM"]) process.on(signal, () => server.kill(signal));
server.on("exit", (code) => process.exit(code ?? 0));
