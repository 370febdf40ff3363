import { original } from "@reduxjs/toolkit";
import { sameData } from "./sameData";

/**
 * Stores data under a culture. The data is frozen here, since the store would otherwise freeze thousands of phrases one
 * by one.
 */
export function storeByCulture<T extends object>(
  state: Record<string, T>,
  culture: string,
  data: T,
): Record<string, T> {
  const stored = (original<object>(state) as Record<string, T> | undefined) ?? state;
  if (Object.hasOwn(stored, culture) && sameData(stored[culture], data)) return stored;
  return Object.freeze({ ...stored, [culture]: Object.freeze(data) });
}
