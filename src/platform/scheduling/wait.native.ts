import { appState } from "../appState";
import { whenIdle } from ".";

/** Waits of up to this length only let other work run first, or collect the last samples. */
const SHORT_MS = 50;

/**
 * Android runs no timers while the app is in the background. Microphones and connections are closed with short waits,
 * which must end there, too.
 */
export const wait = (ms: number): Promise<void> =>
  new Promise((resolve) => {
    if (ms <= SHORT_MS && appState.current() !== "active") whenIdle(resolve);
    else setTimeout(resolve, ms);
  });
