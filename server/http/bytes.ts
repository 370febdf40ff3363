import { Readable } from "node:stream";
import { pipeline } from "node:stream/promises";
import { setTimeout as wait } from "node:timers/promises";
import type { Request, Response } from "express";

interface Sending {
  /** Whether browsers may cache the file, and check before each use whether it has changed. */
  kept?: boolean;
  /** Slows down large files, so that the progress of their download shows on a fast machine, too. */
  bytesPerSecond?: number;
}

/** Sends a file from memory, or the requested part of it. Players and resumed downloads request parts. */
export function sendBytes(
  request: Request,
  response: Response,
  contentType: string,
  bytes: Buffer,
  { kept = true, bytesPerSecond }: Sending = {},
): void {
  response.set({
    "Content-Type": contentType,
    "Accept-Ranges": "bytes",
    "Cache-Control": kept ? "no-cache" : "no-store",
  });
  const ranges = request.range(bytes.length);
  if (ranges === -1) {
    response.status(416).set("Content-Range", `bytes */${bytes.length}`).end();
    return;
  }
  const range =
    Array.isArray(ranges) && ranges.type === "bytes" && ranges.length === 1 ? ranges[0] : undefined;
  if (range)
    response.status(206).set("Content-Range", `bytes ${range.start}-${range.end}/${bytes.length}`);
  const asked = range ? bytes.subarray(range.start, range.end + 1) : bytes;
  response.set("Content-Length", String(asked.length));
  if (request.method === "HEAD" || !bytesPerSecond) response.end(asked);
  // A cancelled download closes the connection, which is no error.
  else pipeline(Readable.from(inPieces(asked, bytesPerSecond)), response).catch(() => {});
}

const piecesPerSecond = 40;

async function* inPieces(bytes: Buffer, bytesPerSecond: number): AsyncGenerator<Buffer> {
  const size = Math.ceil(bytesPerSecond / piecesPerSecond);
  for (let at = 0; at < bytes.length; at += size) {
    if (at > 0) await wait(1000 / piecesPerSecond);
    yield bytes.subarray(at, at + size);
  }
}
