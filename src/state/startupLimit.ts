import { useEffect, useState } from "react";
import { getStore } from "./storeHandle";

/** A silent backend holds the start back no longer than this, however many gates ask it something. */
export const LONGEST_START_MS = 8000;
/** Whoever has worked here before finds on the device what they need. */
const LONGEST_RETURN_MS = 3000;

function getLongestStart(): number {
  const { settings, account } = getStore().getState();
  return settings.hasEnteredApp && account.userInfo ? LONGEST_RETURN_MS : LONGEST_START_MS;
}

let begunAt = Date.now();

/** The app begins with its code; a test begins anew. */
export function beginStartup(at = Date.now()): void {
  begunAt = at;
}

/** Resolves when the time for the whole start is over: at once, where that was earlier. */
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
