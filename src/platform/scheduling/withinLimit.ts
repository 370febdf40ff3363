/** Settles like the step, or rejects when it takes too long. The step itself continues. */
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
