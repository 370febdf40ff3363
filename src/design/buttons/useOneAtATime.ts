import { useCallback, useRef, useState } from "react";

/**
 * Runs one action at a time. A button, the return key and a second press share the guard, so that nothing
 * is sent twice; the flag for the button's look follows a moment later.
 */
export function useOneAtATime() {
  const isRunning = useRef(false);
  const [busy, setBusy] = useState(false);
  const run = useCallback(async (action: () => Promise<void>) => {
    if (isRunning.current) return;
    isRunning.current = true;
    setBusy(true);
    await action().finally(() => {
      isRunning.current = false;
      setBusy(false);
    });
  }, []);
  return { run, busy };
}
