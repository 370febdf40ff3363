// npm start: everything a newcomer needs to try the app.
import { spawn } from "node:child_process";
import { createServer } from "node:net";
import path from "node:path";
import { installPackages, root, stop } from "./setup.mjs";

const port = Number(process.env.PORT ?? 5080);
if (!Number.isInteger(port) || port < 1 || port > 65535)
  stop(`PORT must be a number from 1 to 65535, not "${process.env.PORT}".`);

await new Promise((free) => {
  const probe = createServer();
  probe.once("error", () =>
    stop(
      `Port ${port} is taken: stop what uses it, or choose another one with PORT=5090 npm start.`,
    ),
  );
  probe.listen(port, "127.0.0.1", () => probe.close(free));
});

installPackages();
const { buildWeb } = await import("./build.mjs");
const phone = process.argv.includes("--phone");
const webRoot = buildWeb(phone ? "android" : "web");

const server = spawn(process.execPath, ["--import", "tsx", path.join(root, "server/main.ts")], {
  cwd: root,
  stdio: "inherit",
  env: { ...process.env, PORT: String(port), WEB_ROOT: webRoot, GUIDE: "1" },
});
for (const signal of ["SIGINT", "SIGTERM"]) process.on(signal, () => server.kill(signal));
server.on("exit", (code) => process.exit(code ?? 0));
