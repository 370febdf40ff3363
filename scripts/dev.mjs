// npm run dev: the bundler with hot reload beside the local server.
import { spawn } from "node:child_process";
import path from "node:path";
import { installPackages, root, say } from "./setup.mjs";

installPackages();
const { buildEnvironment } = await import("./build.mjs");
const port = process.env.PORT ?? "5080";
const target = process.argv.includes("--phone") ? "android" : "web";
say(`The server is at http://localhost:${port}; the bundler says below where the app is.`);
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
      env: { ...process.env, PORT: port, CONTROL: process.env.CONTROL ?? "1" },
    },
  ),
  spawn(process.execPath, [path.join(root, "node_modules/expo/bin/cli"), "start", "--web"], {
    cwd: root,
    stdio: "inherit",
    env: {
      ...process.env,
      ...buildEnvironment(target),
      EXPO_PUBLIC_API_BASE_URL: `http://localhost:${port}`,
      EXPO_OFFLINE: "1",
      EXPO_NO_TELEMETRY: "1",
      EXPO_NO_TYPESCRIPT_SETUP: "1",
    },
  }),
];
const end = () => children.forEach((child) => child.kill());
for (const signal of ["SIGINT", "SIGTERM"]) process.on(signal, end);
children.forEach((child) =>
  child.on("exit", (code) => {
    end();
    process.exitCode ??= code ?? 0;
  }),
);
