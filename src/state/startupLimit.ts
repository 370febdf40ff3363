import { useEffect, useState } from "react";
import { getStore } from "./storeHandle";

/** The longest that all gates of a start together wait for a silent backend. */
export const LONGEST_START_MS = 8000;
/** For users who have been here before: what they need is on the device. */
const LONGEST_RETURN_MS = 3000;

function getLongestStart(): number {
  const { settings, account } = getStore().getState();
  return settings.hasEnteredApp && account.userInfo ? LONGEST_RETURN_MS : LONGEST_START_MS;
}

let begunAt = Date.now();

/** Sets when the start began. With 0 its time is over. */
export function beginStartup(at = Date.now()): void {
  begunAt = at;
}

/** Resolves when the time for the whole start is over, or at once if it already is. */
export function untilStartupLimit(): Promise<void> {
  const longest = getLongestStart();
  const left = begunAt + longest - Date.now();
  return new Promise((resolve) => {
    // A clock that is set back must not lengthen the wait.
    setTimeout(resolve, Math.min(Math.max(left, 0), longest));
  });
}

/** Whether the start has taken as long as it may. */
export function useIsStartupLimitOver(): boolean {
  const [isOver, setIsOver] = useState(false);
  useEffect(() => void untilStartupLimit().then(() => setIsOver(true)), []);
  return isOver;
}
