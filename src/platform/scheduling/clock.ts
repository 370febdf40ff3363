/** The time source of long-lived objects, replaced in tests. Both timers return a function that cancels them. */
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

export const pause = (clock: Pick<Clock, "after">, ms: number): Promise<void> =>
  new Promise((resolve) => void clock.after(ms, resolve));

/** Settles like the step, or resolves with undefined when it takes too long. The step itself continues. */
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
