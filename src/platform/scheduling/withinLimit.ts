/** Gives the step's outcome, or fails when it takes too long. The step itself goes on. */
export function withinLimit<T>(step: Promise<T>, milliseconds: number): Promise<T> {
  return new Promise((resolve, reject) => {
    const timer = setTimeout(() => reject(new Error("Not done in time")), milliseconds);
    step.then(resolve, reject).finally(() => clearTimeout(timer));
  });
}
