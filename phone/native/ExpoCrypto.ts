/*
 * Gives the app random values and digests from Node's crypto, with text digests encoded and byte
 * digests written into the caller's array.
 */
import { createHash, randomFillSync, randomUUID } from "node:crypto";
import { expoModule } from "../machine/modules";

/**
 * "SHA-256" becomes "sha256". Only the first hyphen is removed.
 */
const named = (algorithm: string) => algorithm.replace("-", "").toLowerCase();

expoModule("ExpoCrypto", () => ({
  randomUUID,
  getRandomValues: (bytes: Uint8Array) => void randomFillSync(bytes),
  digestStringAsync: async (
    algorithm: string,
    text: string,
    { encoding }: { encoding: "hex" | "base64" },
  ) => createHash(named(algorithm)).update(text).digest(encoding),
  digest: (algorithm: string, output: Uint8Array, data: Uint8Array) =>
    output.set(createHash(named(algorithm)).update(data).digest()),
}));
