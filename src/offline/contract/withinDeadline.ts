import { withinLimit } from "#/platform/scheduling/withinLimit";

const DEADLINE_MS = 30_000;

/** Limits a wait for audio or for the hub. */
export const withinDeadline = <T>(pending: Promise<T>, limitMs = DEADLINE_MS): Promise<T> =>
  withinLimit(pending, limitMs, "Linguistic operation timed out");
