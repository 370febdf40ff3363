import type { Crypto } from "./types";

export const randomBytes = ((count) =>
  globalThis.crypto.getRandomValues(new Uint8Array(count))) satisfies Crypto["randomBytes"];

/** The browser's own `randomUUID` is missing on http pages. */
export const randomId = (() => {
  const bytes = randomBytes(16);
  bytes[6] = (bytes[6]! & 0x0f) | 0x40;
  bytes[8] = (bytes[8]! & 0x3f) | 0x80;
  return hex(bytes).replace(/^(.{8})(.{4})(.{4})(.{4})/, "$1-$2-$3-$4-");
}) satisfies Crypto["randomId"];

export const sha256 = (async (text) => {
  const bytes = new TextEncoder().encode(text);
  // The browser's own digest is missing on http pages.
  const { subtle } = globalThis.crypto;
  if (subtle) return hex(new Uint8Array(await subtle.digest("SHA-256", bytes)));
  return hex((await import("@noble/hashes/sha2.js")).sha256(bytes));
}) satisfies Crypto["sha256"];

function hex(bytes: Uint8Array): string {
  return Array.from(bytes, (byte) => byte.toString(16).padStart(2, "0")).join("");
}
