interface StartupFetchController {
  /** Gives true if the caller has to fetch, and then to call `finish`. False if a fetch is already running. */
  start(request: { source: string; onComplete?: () => void }): boolean;
  finish(result: { source: string; outcome: "success" | "error" }): void;
  getSnapshot(): { isInFlight: boolean; duplicateCount: number; pendingCompletionCount: number };
  reset(): void;
}

/** Lets one fetch run at a time, and calls the callbacks of all callers when it ends. */
export function createStartupFetchController(_name: string): StartupFetchController {
  let isInFlight = false;
  let duplicateCount = 0;
  let pending: (() => void)[] = [];
  return {
    start({ onComplete }) {
      if (onComplete) pending.push(onComplete);
      if (isInFlight) {
        duplicateCount += 1;
        return false;
      }
      isInFlight = true;
      duplicateCount = 0;
      return true;
    },
    finish() {
      const callbacks = pending;
      pending = [];
      isInFlight = false;
      duplicateCount = 0;
      for (const callback of callbacks) {
        try {
          callback();
        } catch {
          // A failing callback must not keep the others from being called.
        }
      }
    },
    getSnapshot: () => ({ isInFlight, duplicateCount, pendingCompletionCount: pending.length }),
    reset() {
      isInFlight = false;
      duplicateCount = 0;
      pending = [];
    },
  };
}
