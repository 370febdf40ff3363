/** Gives the step's outcome, or fails when it takes too long. The step itself goes on. */
export function withinLimit<T>(
  step: Promise<T>,
  milliseconds: number,
  message = "Not done in time",
): Promise<T> {
  return new Promise((resolve, reject) => {
    const timer = setTimeout(() => reject(new Error(message)), milliseconds);
    step.then(resolve, reject).finally(() => clearTimeout(timer));
  });
}
