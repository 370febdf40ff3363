// What belongs to the phone and not to one run of the app: it outlives the end of the app.
import { mkdirSync, mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import path from "node:path";
// Tells the compiler of the global `expo`.
import type {} from "expo-modules-core/types";

declare global {
  var phoneSystem: "android" | "ios";
  /** What the build is told of this app. */
  var phoneSettings: Record<string, string>;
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
  var made: Map<string, unknown>;
}

globalThis.made ??= new Map();

/** Made a single time, though each run of the app reads the stand-ins anew, and the journeys have read them before. */
export function once<T>(name: string, make: () => T): T {
  if (!made.has(name)) made.set(name, make());
  return made.get(name) as T;
}

const memory = once("memory", () => new Map<string, { value: object; first: () => object }>());

/** What the phone keeps when the app ends, such as its clipboard. Each stand-in names its own. */
export function kept<T extends object>(name: string, first: () => T): T {
  if (!memory.has(name)) memory.set(name, { value: first(), first });
  return memory.get(name)?.value as T;
}

export const system = phoneSystem;
export const isIos = phoneSystem === "ios";

const disk = once("disk", () => mkdtempSync(path.join(tmpdir(), "phone-")));

/** Where the systems put things. */
export const folders = {
  documents: path.join(disk, isIos ? "Documents" : "files"),
  cache: path.join(disk, isIos ? "Library/Caches" : "cache"),
  databases: path.join(disk, isIos ? "Documents/SQLite" : "files/SQLite"),
  bundle: path.join(disk, "Lumaro.app"),
};

/** A phone as it comes from the shop, under the same names for who holds on to parts of the former one. */
export function renewPhone(): void {
  for (const { value, first } of memory.values()) {
    if (value instanceof Map || value instanceof Set) value.clear();
    else if (Array.isArray(value)) value.length = 0;
    else {
      for (const name of Object.keys(value)) Reflect.deleteProperty(value, name);
      Object.assign(value, first());
    }
  }
  emptyDisk();
}

/** As when the app is removed and installed again. */
export function emptyDisk(): void {
  removePhone();
  for (const folder of Object.values(folders)) mkdirSync(folder, { recursive: true });
}

export const removePhone = () => rmSync(disk, { recursive: true, force: true });
