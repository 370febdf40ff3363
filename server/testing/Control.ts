import type { LogEntry, NextRule, Utterance } from "../contracts";
import type { HubWay } from "../hubs/ways";
import type { AnswerWay } from "../control/answerWays";
import type { ScriptedText } from "../translations";

type HubName = "live-transcription" | "hands-free" | "linguistics";

/** Steers a server that the tests started, and reads what it received. */
export class Control {
  constructor(
    readonly origin: string,
    private readonly fetch: typeof globalThis.fetch = globalThis.fetch,
  ) {}

  private async ask<T>(method: string, path: string, body?: unknown): Promise<T> {
    const { fetch } = this;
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

  /** Makes the server respond like other backends. */
  ways = (names: AnswerWay[] | "all") => this.ask<void>("PUT", "ways", names);

  /** `does` is to send an event, to answer the next call of that name, or to drop the connections. */
  hub = (hub: HubName, does: "send" | "answer" | "drop", what?: object) =>
    this.ask<void>("POST", `hubs/${hub}/${does}`, what);

  /** Sets how the hubs behave for new connections; an empty list restores the usual behaviour. */
  hubWays = (ways: HubWay[]) => this.ask<void>("PUT", "hubs/ways", ways);

  /** The messages of a hub in order, without pings. */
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
