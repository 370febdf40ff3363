import { setTimeout as wait } from "node:timers/promises";
import type { Request, RequestHandler, Response } from "express";
import type { NextRule } from "../contracts";

/**
 * Browsers silently repeat a request when a reused connection breaks. They don't after an invalid response, which looks
 * the same to the page.
 */
const UNREADABLE = "HTTP/1.1 200 OK\r\nContent-Length: 1\r\nContent-Length: 2\r\n\r\n";

/** Changes the next matching requests as tests want. */
export class NextRules {
  private rules: (NextRule & { left: number })[] = [];

  add(rule: NextRule): void {
    this.rules.push({ ...rule, left: rule.times ?? 1 });
  }

  reset(): void {
    this.rules = [];
  }

  readonly apply: RequestHandler = async (request, response, next) => {
    const rule = this.rules.find((entry) =>
      matches(entry, request.method, request.originalUrl.split("?")[0] ?? ""),
    );
    if (!rule) return next();
    rule.left -= 1;
    if (rule.left <= 0) this.rules = this.rules.filter((entry) => entry !== rule);

    if (rule.delayMs) await wait(rule.delayMs);
    if (rule.drop) return cut(request);
    if (rule.status === undefined && rule.body === undefined) {
      if (rule.headers) response.set(rule.headers);
      if (rule.loseAnswer) loseAnswer(request, response);
      if (rule.cutAfter !== undefined) cutAfter(request, response, rule.cutAfter);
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

function cut(request: Request): void {
  const isBrowser = request.headers["user-agent"]?.startsWith("Mozilla");
  if (isBrowser) request.socket.end(UNREADABLE);
  else request.socket.destroy();
}

/** Lets the request take effect, and breaks the connection in place of the response. */
function loseAnswer(request: Request, response: Response): void {
  const lose = () => {
    // For the log: the client never gets this status.
    if (!response.headersSent) response.writeHead(response.statusCode);
    if (!request.socket.destroyed) cut(request);
    return response;
  };
  response.flushHeaders = lose;
  response.end = lose;
  response.write = () => {
    lose();
    return true;
  };
}

/** Time for the page to read what has arrived. Browsers discard it when the connection breaks. */
const readingMs = 300;

/** Sends the beginning of the usual response, then breaks the connection. */
function cutAfter(request: Request, response: Response, bytes: number): void {
  const write = response.write.bind(response) as (chunk: Buffer, sent: () => void) => boolean;
  const end = response.end.bind(response) as () => Response;
  let left = bytes;
  const pass = (chunk: unknown, encoding: unknown): boolean => {
    const data =
      typeof chunk === "string"
        ? Buffer.from(chunk, encoding as BufferEncoding)
        : (chunk as Buffer);
    const part = data.subarray(0, left);
    left -= part.length;
    return write(part, () => {
      if (left === 0) setTimeout(() => request.socket.destroySoon(), readingMs);
    });
  };
  response.write = (chunk: unknown, encoding?: unknown) => pass(chunk, encoding);
  response.end = ((chunk?: unknown, encoding?: unknown) => {
    if (chunk && typeof chunk !== "function") pass(chunk, encoding);
    return left > 0 ? end() : response;
  }) as Response["end"];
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
