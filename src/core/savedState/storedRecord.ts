/** Something read back from the device, of which nothing is known yet. */
export type StoredRecord = Record<string, unknown>;

export function isRecord(value: unknown): value is StoredRecord {
  return typeof value === "object" && value !== null && !Array.isArray(value);
}

export const recordOrEmpty = (value: unknown): StoredRecord => (isRecord(value) ? value : {});
export const listOrEmpty = (value: unknown): unknown[] => (Array.isArray(value) ? value : []);

/** Nothing for a damaged one. */
export function parseText(text: string | null | undefined): unknown {
  try {
    return JSON.parse(text ?? "");
  } catch {
    return undefined;
  }
}
