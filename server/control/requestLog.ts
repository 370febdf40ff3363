import type { Request, RequestHandler } from "express";
import type { LogEntry, RequestLog } from "../contracts";
import { bodyOf } from "../http/receivedBody";

/** Enough for an hour of streamed speech. */
const mostBytes = 64 * 1024 * 1024;

/** Shows tests what the server received. It is only kept in memory, since it contains passwords. */
export class MemoryLog implements RequestLog {
  /** As JSON, so that their size is known and they can't change any more. */
  private entries: { n: number; json: string }[] = [];
  private bytes = 0;
  private last = 0;

  constructor(private readonly enabled: boolean) {}

  add(entry: Omit<LogEntry, "n" | "at">): void {
    if (!this.enabled) return;
    this.last += 1;
    const numbered: LogEntry = { n: this.last, at: Date.now(), ...entry };
    const json = JSON.stringify(numbered);
    this.entries.push({ n: this.last, json });
    this.bytes += json.length;
    while (this.bytes > mostBytes) this.bytes -= this.entries.shift()?.json.length ?? 0;
  }

  /** A JSON list of the entries with a higher number. */
  after(n: number): string {
    const later = this.entries.filter((entry) => entry.n > n);
    return `[${later.map(({ json }) => json).join(",")}]`;
  }

  reset(): void {
    this.entries = [];
    this.bytes = 0;
    this.last = 0;
  }

  /** Notes a request when its response begins, so that a client that has the response finds it in the log. */
  readonly record: RequestHandler = (request, response, next) => {
    let noted = false;
    const note = (status: number) => {
      if (noted) return;
      noted = true;
      this.add({ request: { ...received(request), status } });
    };
    const writeHead = response.writeHead.bind(response) as (...args: unknown[]) => typeof response;
    response.writeHead = (...args: unknown[]) => {
      note(typeof args[0] === "number" ? args[0] : response.statusCode);
      return writeHead(...args);
    };
    response.once("close", () => note(0));
    next();
  };
}

function received(request: Request): Omit<NonNullable<LogEntry["request"]>, "status"> {
  const { value, files } = bodyOf(request);
  const [file] = files;
  const one = (values: Record<string, unknown>) =>
    Object.fromEntries(
      Object.entries(values).map(([name, entry]) => [
        name,
        Array.isArray(entry) ? entry.join(", ") : String(entry),
      ]),
    );
  return {
    method: request.method,
    path: request.originalUrl.split("?")[0] ?? "",
    query: one(request.query),
    headers: one(request.headers),
    body: file
      ? {
          name: file.name,
          fileName: file.fileName,
          contentType: file.contentType,
          base64: file.data.toString("base64"),
        }
      : value,
  };
}
