import { useEffect, useState } from "react";
import { getStore } from "./storeHandle";

/** How long all start-up gates together wait for the backend. */
export const LONGEST_START_MS = 8000;
/** Returning users wait less, since their data is on the device. */
const LONGEST_RETURN_MS = 3000;

function getLongestStart(): number {
  const { settings, account } = getStore().getState();
  return settings.hasEnteredApp && account.userInfo ? LONGEST_RETURN_MS : LONGEST_START_MS;
}

let begunAt = Date.now();

/** Sets the time at which the start began. 0 ends the wait at once. */
export function beginStartup(at = Date.now()): void {
  begunAt = at;
}

/** Resolves when the time for the start is over. */
export function untilStartupLimit(): Promise<void> {
  const longest = getLongestStart();
  const left = begunAt + longest - Date.now();
  return new Promise((resolve) => {
    // A clock that is set back must not lengthen the wait.
    setTimeout(resolve, Math.min(Math.max(left, 0), longest));
  });
}

/** Whether the time for the start is over. */
export function useIsStartupLimitOver(): boolean {
  const [isOver, setIsOver] = useState(false);
  useEffect(() => void untilStartupLimit().then(() => setIsOver(true)), []);
  return isOver;
}
