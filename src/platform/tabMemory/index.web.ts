import type { TabMemory } from "./types";

/** A browser can forbid it altogether, or be full. */
function attempt<T>(action: (memory: Storage) => T): T | null {
  try {
    return action(sessionStorage);
  } catch {
    return null;
  }
}

export const tabMemory = {
  read: (key) => attempt((memory) => memory.getItem(key)),
  write: (key, text) => void attempt((memory) => memory.setItem(key, text)),
  clear: () => void attempt((memory) => memory.clear()),
} satisfies TabMemory;
