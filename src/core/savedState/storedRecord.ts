/** An object read from the device, whose fields still have to be checked. */
export type StoredRecord = Record<string, unknown>;

export function isRecord(value: unknown): value is StoredRecord {
  return typeof value === "object" && value !== null && !Array.isArray(value);
}

export const recordOrEmpty = (value: unknown): StoredRecord => (isRecord(value) ? value : {});
export const listOrEmpty = (value: unknown): unknown[] => (Array.isArray(value) ? value : []);

/** Parses JSON. Gives undefined if it is damaged. */
export function parseText(text: string | null | undefined): unknown {
  try {
    return JSON.parse(text ?? "");
  } catch {
    return undefined;
  }
}
