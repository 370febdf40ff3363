/*
 * Hashes a token together with a request's path and refuses, with status 403, a request whose
 * `ukey` header differs.
 */
import { createHash } from "node:crypto";
import type { RequestHandler } from "express";
import { Refusal } from "./refusal";

export function signatureOf(apiToken: string, address: string): string {
  // `/Api/Pair?x=1` is hashed as `/api/pair`, so neither the query nor the case affects the
  // signature.
  const path = (address.split("?")[0] ?? "").toLowerCase();
  return createHash("sha256")
    .update(apiToken + path)
    .digest("hex");
}

export function checkSignature(apiToken: string): RequestHandler {
  return (request, _response, next) => {
    if (request.headers.ukey !== signatureOf(apiToken, request.originalUrl)) throw new Refusal(403);
    next();
  };
}
