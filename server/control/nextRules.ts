import { setTimeout as wait } from "node:timers/promises";
import type { RequestHandler } from "express";
import type { NextRule } from "../contracts";

/** A browser repeats a request at once, unasked, when a connection breaks that had been open before. */
const REPEATED_WITHIN_MS = 80;

/** Answers that tests want for the next matching requests. */
export class NextRules {
  private rules: (NextRule & { left: number })[] = [];
  private lastCut = { request: "", at: 0 };

  add(rule: NextRule): void {
    this.rules.push({ ...rule, left: rule.times ?? 1 });
  }

  reset(): void {
    this.rules = [];
  }

  readonly apply: RequestHandler = async (request, response, next) => {
    // With new connections the browser has nothing to repeat.
    if (this.rules.some((rule) => rule.drop)) response.set("Connection", "close");
    const name = `${request.method} ${request.originalUrl}`;
    const isRepeated =
      name === this.lastCut.request &&
      Date.now() - this.lastCut.at < REPEATED_WITHIN_MS &&
      request.headers["user-agent"]?.startsWith("Mozilla");
    if (isRepeated) {
      this.lastCut.at = Date.now();
      request.socket.destroy();
      return;
    }
    const rule = this.rules.find((entry) =>
      matches(entry, request.method, request.originalUrl.split("?")[0] ?? ""),
    );
    if (!rule) return next();
    rule.left -= 1;
    if (rule.left <= 0) this.rules = this.rules.filter((entry) => entry !== rule);

    if (rule.delayMs) await wait(rule.delayMs);
    if (rule.drop) {
      this.lastCut = { request: name, at: Date.now() };
      request.socket.destroy();
      return;
    }
    if (rule.status === undefined && rule.body === undefined) {
      if (rule.headers) response.set(rule.headers);
      return next();
    }
    response.status(rule.status ?? 200);
    const body = rule.body === undefined && (rule.status ?? 200) >= 400 ? {} : rule.body;
    if (typeof body === "string")
      response
        .type("text/plain")
        .set(rule.headers ?? {})
        .end(body);
    else if (body === undefined) response.set(rule.headers ?? {}).end();
    else response.set(rule.headers ?? {}).json(body);
  };
}

function matches(rule: NextRule, method: string, path: string): boolean {
  if (rule.method !== undefined && rule.method.toUpperCase() !== method) return false;
  const wanted = rule.path.toLowerCase();
  return [path, decoded(path)].some((asked) =>
    wanted.endsWith("*")
      ? asked.toLowerCase().startsWith(wanted.slice(0, -1))
      : asked.toLowerCase() === wanted,
  );
}

function decoded(path: string): string {
  try {
    return decodeURIComponent(path);
  } catch {
    return path;
  }
}
