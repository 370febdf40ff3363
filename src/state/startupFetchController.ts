interface StartupFetchController {
  /** True: the caller fetches and must call `finish` once. False: a fetch is running already. */
  start(request: { source: string; onComplete?: () => void }): boolean;
  finish(result: { source: string; outcome: "success" | "error" }): void;
  getSnapshot(): { isInFlight: boolean; duplicateCount: number; pendingCompletionCount: number };
  reset(): void;
}

/** Lets one fetch of a kind run at a time, and calls back all who asked for it when it has ended. */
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
