// What belongs to the phone and not to one run of the app: it outlives the end of the app.
import { mkdirSync, mkdtempSync } from "node:fs";
import { tmpdir } from "node:os";
import path from "node:path";
// Tells the compiler of the global `expo`.
import type {} from "expo-modules-core/types";

declare global {
  var phoneSystem: "android" | "ios";
  /** What Node had before the phone's engine took its place. */
  var machine: Pick<
    typeof globalThis,
    | "fetch"
    | "setTimeout"
    | "clearTimeout"
    | "setInterval"
    | "clearInterval"
    | "setImmediate"
    | "clearImmediate"
    | "queueMicrotask"
  > & { require: NodeJS.Require };
  var phoneMemory: Map<string, unknown>;
}

globalThis.phoneMemory ??= new Map();

/** A value that the phone keeps when the app ends, such as its clipboard. Each stand-in names its own. */
export function kept<T>(name: string, first: () => T): T {
  if (!phoneMemory.has(name)) phoneMemory.set(name, first());
  return phoneMemory.get(name) as T;
}

export const system = phoneSystem;
export const isIos = phoneSystem === "ios";

/** The phone's disk. */
export const disk = kept("disk", () => mkdtempSync(path.join(tmpdir(), "phone-")));

/** Where the systems put things. */
export const folders = {
  documents: path.join(disk, isIos ? "Documents" : "files"),
  cache: path.join(disk, isIos ? "Library/Caches" : "cache"),
  databases: path.join(disk, isIos ? "Documents/SQLite" : "files/SQLite"),
  bundle: path.join(disk, "Lumaro.app"),
};
for (const folder of Object.values(folders)) mkdirSync(folder, { recursive: true });
