// npm run dev: the bundler with hot reload beside the local server.
import { spawn } from "node:child_process";
import { tmpdir } from "node:os";
import path from "node:path";
import { givenPort, installPackages, root } from "./setup.mjs";

const port = await givenPort("npm run dev", 2);
installPackages();
const { buildEnvironment } = await import("./build.mjs");
const serverPort = port + 1;
const target = process.argv.includes("--phone") ? "android" : "web";
const children = [
  spawn(
    process.execPath,
    [
      path.join(root, "node_modules/tsx/dist/cli.mjs"),
      "watch",
      "--clear-screen=false",
      "--include=server/**/*.json",
      "server/main.ts",
    ],
    {
      cwd: root,
      stdio: ["ignore", "inherit", "inherit"],
      env: {
        ...process.env,
        PORT: String(serverPort),
        GUIDE: `http://localhost:${port}`,
        SESSIONS_FILE: path.join(tmpdir(), `lumaro-${port}-sessions.json`),
      },
    },
  ),
  spawn(
    process.execPath,
    [
      path.join(root, "node_modules/expo/bin/cli"),
      // Without "--web", which opens a browser and fails if there is none.
      "start",
      // It serves the source code, so only this computer gets an answer.
      "--localhost",
      "--port",
      String(port),
    ],
    {
      cwd: root,
      stdio: "inherit",
      env: {
        ...process.env,
        ...buildEnvironment(target),
        EXPO_PUBLIC_API_BASE_URL: `http://localhost:${serverPort}`,
        EXPO_OFFLINE: "1",
        EXPO_NO_TELEMETRY: "1",
        EXPO_NO_TYPESCRIPT_SETUP: "1",
      },
    },
  ),
];
const end = () => children.forEach((child) => child.kill());
for (const signal of ["SIGINT", "SIGTERM"]) process.on(signal, end);
children.forEach((child) =>
  child.on("exit", (code) => {
    end();
    process.exitCode ??= code ?? 0;
  }),
);
