import { original } from "@reduxjs/toolkit";
import { sameData } from "./sameData";

/**
 * Puts data under a culture of a section. Freezing the top of it spares the
 * store a walk through thousands of phrases each time a list arrives.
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
