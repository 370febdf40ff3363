import { useCallback, useRef, useState } from "react";

/**
 * Runs one action at a time, so that a second press or the return key doesn't send a request twice. `busy` is for the
 * button's look.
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
