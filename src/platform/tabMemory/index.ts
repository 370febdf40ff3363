/*
 * Keeps nothing: a read gives null even right after a write.
 */
import type { TabMemory } from "./types";

export const tabMemory: TabMemory = {
  read: () => null,
  write: () => {},
  clear: () => {},
};
