// Data of the phone itself, which outlives a process of the app.
import { mkdirSync, mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import path from "node:path";
// Declares the global `expo` for the compiler.
import type {} from "expo-modules-core/types";

declare global {
  var phoneSystem: "android" | "ios";
  /** The build's settings for this app. */
  var phoneSettings: Record<string, string>;
  /** Node's own functions, which the phone's engine replaces. */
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

/** Creates a value only once, although each process of the app loads the stand-ins again, as do the journeys. */
export function once<T>(name: string, make: () => T): T {
  if (!made.has(name)) made.set(name, make());
  return made.get(name) as T;
}

const memory = once("memory", () => new Map<string, { value: object; first: () => object }>());

/** Data that the phone keeps when the app ends, such as its clipboard, under a name of its own. */
export function kept<T extends object>(name: string, first: () => T): T {
  if (!memory.has(name)) memory.set(name, { value: first(), first });
  return memory.get(name)?.value as T;
}

export const system = phoneSystem;
export const isIos = phoneSystem === "ios";

const disk = once("disk", () => mkdtempSync(path.join(tmpdir(), "phone-")));

/** The folders of both systems. */
export const folders = {
  documents: path.join(disk, isIos ? "Documents" : "files"),
  cache: path.join(disk, isIos ? "Library/Caches" : "cache"),
  databases: path.join(disk, isIos ? "Documents/SQLite" : "files/SQLite"),
  bundle: path.join(disk, "Lumaro.app"),
};

/** Resets the phone. The objects stay the same, since stand-ins and journeys hold references to them. */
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

/** As after the app was removed and installed again. */
export function emptyDisk(): void {
  removePhone();
  for (const folder of Object.values(folders)) mkdirSync(folder, { recursive: true });
}

export const removePhone = () => rmSync(disk, { recursive: true, force: true });
