interface PromiseQueue {
  /** Runs the task after all earlier ones have ended, whatever their outcome, and returns its result. */
  add<T>(task: () => Promise<T> | T): Promise<T>;
}

/** For work that must not overlap. */
export function createPromiseQueue(): PromiseQueue {
  let last: Promise<unknown> = Promise.resolve();
  return {
    add<T>(task: () => Promise<T> | T) {
      const result = last.then(task);
      last = result.catch(() => {});
      return result;
    },
  };
}
