import { spawn, type ChildProcess } from "node:child_process";
import { test as base, expect, type Page } from "@playwright/test";
import type { LogEntry, NextRule, Utterance } from "../server/contracts";
import type { ScriptedText } from "../server/translations";

type HubName = "live-transcription" | "hands-free" | "linguistics";

/** Steers the worker's own server and reads what it received. */
export class Control {
  constructor(readonly origin: string) {}

  private async ask<T>(method: string, path: string, body?: unknown): Promise<T> {
    const answer = await fetch(`${this.origin}/_control/${path}`, {
      method,
      ...(body === undefined
        ? {}
        : { headers: { "Content-Type": "application/json" }, body: JSON.stringify(body) }),
    });
    if (!answer.ok)
      throw new Error(`${method} /_control/${path}: ${answer.status} ${await answer.text()}`);
    return (answer.status === 204 ? undefined : await answer.json()) as T;
  }

  reset = () => this.ask<void>("POST", "reset");
  next = (rule: NextRule) => this.ask<void>("POST", "next", rule);
  patch = (kind: string, id: string | number, fields: object) =>
    this.ask<void>("PATCH", `records/${kind}/${encodeURIComponent(id)}`, fields);
  remove = (kind: string, id: string | number) =>
    this.ask<void>("DELETE", `records/${kind}/${encodeURIComponent(id)}`);
  flags = (flags: object) => this.ask<void>("PATCH", "remote-flags", flags);
  tokens = (order: {
    userId?: string;
    accessSeconds?: number;
    expireAccess?: boolean;
    rejectRefresh?: boolean;
  }) => this.ask<void>("POST", "tokens", order);
  utterances = (list: Utterance[] | null) => this.ask<void>("PUT", "utterances", list);
  /** Answers of translation and language detection for given texts. */
  texts = (list: ScriptedText[]) => this.ask<void>("PUT", "texts", list);

  /** `does` is to send an event, to answer the next call of that name, or to drop the connections. */
  hub = (hub: HubName, does: "send" | "answer" | "drop", what?: object) =>
    this.ask<void>("POST", `hubs/${hub}/${does}`, what);

  /** What went through a hub, in order, pings left out. */
  async hubMessages(hub: HubName): Promise<NonNullable<LogEntry["hub"]>[]> {
    const log = await this.ask<LogEntry[]>("GET", "log?after=0");
    return log.flatMap((entry) => (entry.hub?.name === hub ? [entry.hub] : []));
  }

  /** The newest code mailed to an address. */
  async code(email: string): Promise<string> {
    const codes = await this.ask<{ code: string }[]>(
      "GET",
      `codes?email=${encodeURIComponent(email)}`,
    );
    if (!codes[0]) throw new Error(`No code was mailed to ${email}.`);
    return codes[0].code;
  }

  /** The requests that reached the server, optionally those of one method and path (ignoring case). */
  async requests(method?: string, path?: string): Promise<NonNullable<LogEntry["request"]>[]> {
    const log = await this.ask<LogEntry[]>("GET", "log?after=0");
    return log.flatMap(({ request }) =>
      request &&
      (!method || request.method === method) &&
      (!path || request.path.toLowerCase() === path.toLowerCase())
        ? [request]
        : [],
    );
  }
}

/** Starts a server on any free port and gives its address, which it says when it is ready. */
function startServer(webRoot: string): Promise<{ server: ChildProcess; origin: string }> {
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

interface Options {
  /** Which app the journey uses: the web build, or the phone app in the browser. */
  build: "web" | "phone";
}

export const test = base.extend<{ control: Control }, Options & { server: Control }>({
  build: ["web", { option: true, scope: "worker" }],
  server: [
    async ({ build }, use) => {
      const root =
        build === "web"
          ? (process.env.WEB_ROOT ?? "dist/web")
          : (process.env.PHONE_ROOT ?? "dist/phone");
      const { server, origin } = await startServer(root);
      await use(new Control(origin));
      server.kill();
    },
    { scope: "worker" },
  ],
  control: [
    async ({ server }, use) => {
      await server.reset();
      await use(server);
    },
    { auto: true },
  ],
  baseURL: async ({ server }, use) => use(server.origin),
});

export { expect, type Page };
