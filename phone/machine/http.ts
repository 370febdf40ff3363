/*
 * Performs the app's requests with Node's HTTP clients, or reads from disk for `file:` addresses,
 * and reports to the caller's callbacks: head, then data, then the end or a failure. A flag in
 * each network request lets only the first of end, failure, redirect and cancellation take effect.
 * A followed redirect starts a new request with the same callbacks.
 */
import { readFile } from "node:fs/promises";
import http from "node:http";
import https from "node:https";
import { fileURLToPath, URL } from "node:url";
import { createGunzip } from "node:zlib";
import { isIos, kept } from "./phone";
import { appProcess } from "./modules";

/** Whether the phone has a connection. */
export const radio = kept("radio", () => ({ isOn: true }));

interface Request {
  method: string;
  url: string;
  headers: [string, string][];
  body?: Uint8Array | null;
  followsRedirects?: boolean;
}

export interface Head {
  status: number;
  statusText: string;
  headers: [string, string][];
  url: string;
  isRedirect: boolean;
}

interface Answer {
  onHead(head: Head): void;
  onData(bytes: Uint8Array): void;
  onEnd(): void;
  /** Gets the error message of the phone's own network layer. */
  onFail(message: string, isTimeout: boolean): void;
}

const says = {
  offline: isIos
    ? "The Internet connection appears to be offline."
    : "Unable to resolve host: No address associated with hostname",
  refused: isIos ? "Could not connect to the server." : "Failed to connect",
  brokenOff: isIos ? "The network connection was lost." : "unexpected end of stream",
  timeout: isIos ? "The request timed out." : "timeout",
};

/**
 * Node lists raw headers flat, so ["A", "1", "A", "2"] becomes [["A", "1"], ["A", "2"]]. Repeated
 * names stay separate.
 */
const pairs = (raw: string[]) =>
  raw.flatMap((name, at) => (at % 2 === 0 ? [[name, raw[at + 1] ?? ""] as [string, string]] : []));

async function answerFromDisk(url: string, answer: Answer): Promise<void> {
  const bytes = await readFile(fileURLToPath(url)).catch(() => null);
  if (!bytes) return answer.onFail("No such file or directory", false);
  answer.onHead({ status: 200, statusText: "OK", headers: [], url, isRedirect: false });
  answer.onData(new Uint8Array(bytes));
  answer.onEnd();
}

/** Sends a request for both of the phone's `fetch` functions. Returns a function that cancels it. */
export function request(asked: Request, answer: Answer, timeoutMs = 0): () => void {
  const { method, url, headers, body, followsRedirects = true } = asked;
  if (url.startsWith("file:")) {
    void answerFromDisk(url, answer);
    return () => {};
  }
  if (!radio.isOn) {
    // Deferred, so that the caller already holds the cancel function when the failure arrives.
    setImmediate(() => answer.onFail(says.offline, false));
    return () => {};
  }
  let isOver = false;
  let timer: ReturnType<typeof machine.setTimeout> | undefined;
  // Returns true only on the first call, which lets callers use it as a condition for reporting.
  const over = () => {
    const before = isOver;
    isOver = true;
    machine.clearTimeout(timer);
    return !before;
  };
  const fail = (message: string, isTimeout = false) => over() && answer.onFail(message, isTimeout);

  const sent = (url.startsWith("https:") ? https : http).request(
    new URL(url),
    { method },
    (response) => {
      const status = response.statusCode ?? 0;
      const target = response.headers.location;
      const isRedirect = [301, 302, 303, 307, 308].includes(status) && target !== undefined;
      if (isRedirect && followsRedirects) {
        response.resume();
        // Closes this hop, so its later errors are ignored. If the request was cancelled before,
        // the redirect isn't followed.
        if (!over()) return;
        // A POST answered with 303 goes on as a GET without a body, while 307 repeats the POST
        // with its body.
        const keeps = status === 307 || status === 308 || method === "GET" || method === "HEAD";
        // Replacing `stop` makes the cancel function that the caller already has reach the new
        // hop. The timeout starts afresh for it.
        stop = request(
          {
            ...asked,
            url: new URL(target, url).href,
            ...(!keeps && { method: "GET", body: null }),
          },
          answer,
          timeoutMs,
        );
        return;
      }
      // The app receives unpacked bytes, so the headers that describe the packed ones are dropped.
      const isPacked = response.headers["content-encoding"] === "gzip";
      answer.onHead({
        status,
        statusText: response.statusMessage ?? "",
        headers: pairs(response.rawHeaders).filter(
          ([name]) => !isPacked || !/^content-(encoding|length)$/i.test(name),
        ),
        url,
        isRedirect,
      });
      const stream = isPacked ? response.pipe(createGunzip()) : response;
      stream.on("data", (bytes: Buffer) => !isOver && answer.onData(new Uint8Array(bytes)));
      // An end counts only if the whole message arrived.
      stream.on("end", () => response.complete && over() && answer.onEnd());
      // `pipe` doesn't pass errors on, so both streams need a listener. Without gzip they are one
      // object, which the set reduces to one.
      for (const part of new Set([response, stream])) part.on("error", () => fail(says.brokenOff));
    },
  );
  for (const [name, value] of headers) sent.appendHeader(name, value);
  sent.on("error", (error: NodeJS.ErrnoException) =>
    fail(error.code === "ECONNREFUSED" ? says.refused : says.brokenOff),
  );
  if (timeoutMs > 0)
    timer = machine.setTimeout(() => {
      // Must come before `destroy`, whose own error would otherwise be reported as a broken
      // connection.
      fail(says.timeout, true);
      sent.destroy();
    }, timeoutMs);
  let stop = () => {
    over();
    sent.destroy();
  };
  appProcess().onEnd(() => stop());
  sent.end(body ?? undefined);
  return () => stop();
}
