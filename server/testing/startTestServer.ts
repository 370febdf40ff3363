import { spawn, type ChildProcess } from "node:child_process";

/** Starts a server on any free port, and resolves with its address when it is ready. */
export function startTestServer(
  webRoot: string,
): Promise<{ server: ChildProcess; origin: string }> {
  const server = spawn(process.execPath, ["--import", "tsx", "server/main.ts"], {
    stdio: ["ignore", "pipe", "inherit"],
    env: { ...process.env, PORT: "0", GUIDE: "", CONTROL: "1", WEB_ROOT: webRoot },
  });
  return new Promise((resolve, reject) => {
    let said = "";
    server.stdout.on("data", (text) => {
      said += text;
      const origin = /http:\/\/localhost:\d+/.exec(said)?.[0];
      if (origin) resolve({ server, origin });
    });
    server.once("exit", (code) => reject(new Error(`The local server ended with code ${code}.`)));
  });
}
