import { wait } from "#/platform/scheduling/wait";

const LONGEST_WAIT_MS = 30_000;

/** Loads what the app needs sooner or later, and is no screen that could offer to try again. */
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
