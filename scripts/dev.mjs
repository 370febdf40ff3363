// npm run dev: the bundler with hot reload beside the local server.
import { spawn } from "node:child_process";
import path from "node:path";
import { installPackages, root, say } from "./setup.mjs";

installPackages();
const { buildEnvironment } = await import("./build.mjs");
const port = Number(process.env.PORT ?? 5080);
const serverPort = port + 1;
const target = process.argv.includes("--phone") ? "android" : "web";
say(`The app is at http://localhost:${port} in a few seconds; its server is at ${serverPort}.`);
const children = [
  spawn(
    process.execPath,
    [
      "--import",
      "tsx",
      "--watch-path",
      path.join(root, "server"),
      path.join(root, "server/main.ts"),
    ],
    {
      cwd: root,
      stdio: "inherit",
      env: { ...process.env, PORT: String(serverPort), CONTROL: process.env.CONTROL ?? "1" },
    },
  ),
  spawn(
    process.execPath,
    [
      path.join(root, "node_modules/expo/bin/cli"),
      "start",
      "--web",
      // It hands out the source code, so it answers this computer alone.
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
