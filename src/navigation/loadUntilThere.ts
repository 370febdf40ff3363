import { wait } from "#/platform/scheduling/wait";

const LONGEST_WAIT_MS = 30_000;

/**
 * Loads code, and tries again until it succeeds. For parts of the app that have no place for an error and a retry
 * button.
 */
export async function loadUntilThere<Room>(
  load: () => Promise<Room>,
  waitMs = 1000,
): Promise<Room> {
  try {
    return await load();
  } catch {
    await wait(waitMs);
    return loadUntilThere(load, Math.min(2 * waitMs, LONGEST_WAIT_MS));
  }
}
