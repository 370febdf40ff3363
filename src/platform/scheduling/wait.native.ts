import { appState } from "../appState";
import { whenIdle } from ".";

/** What is meant to let others go on first, or to take a last sample, and not to wait for somebody. */
const SHORT_MS = 50;

/**
 * Android runs no timers while another app covers this one. What the user's leaving has begun must come to its end all
 * the same: microphones and connections are closed with short waits in between.
 */
export const wait = (ms: number): Promise<void> =>
  new Promise((resolve) => {
    if (ms <= SHORT_MS && appState.current() !== "active") whenIdle(resolve);
    else setTimeout(resolve, ms);
  });
