/** What long-lived objects measure time with. Both give the way to cancel. */
export interface Clock {
  now(): number;
  after(ms: number, task: () => void): () => void;
  every(ms: number, task: () => void): () => void;
}

export const clock: Clock = {
  now: () => Date.now(),
  after(ms, task) {
    const timer = setTimeout(task, ms);
    return () => clearTimeout(timer);
  },
  every(ms, task) {
    const timer = setInterval(task, ms);
    return () => clearInterval(timer);
  },
};

/** Gives the step's outcome, or nothing once it takes too long. The step itself goes on. */
export function orNothingAfter<T>(
  clock: Clock,
  ms: number,
  step: Promise<T>,
): Promise<T | undefined> {
  return new Promise((resolve, reject) => {
    const cancel = clock.after(ms, () => resolve(undefined));
    step.then(resolve, reject).finally(cancel);
  });
}
