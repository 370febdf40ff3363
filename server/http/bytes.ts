import type { Request, Response } from "express";

/** Sends a file made in memory, or the asked part of it: players and interrupted downloads ask for parts. */
export function sendBytes(
  request: Request,
  response: Response,
  contentType: string,
  bytes: Buffer,
): void {
  response.set({
    "Content-Type": contentType,
    "Accept-Ranges": "bytes",
    "Cache-Control": "no-cache",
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
  response.end(range ? bytes.subarray(range.start, range.end + 1) : bytes);
}
