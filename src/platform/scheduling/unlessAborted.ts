/** Gives the step's outcome, or fails once the signal says that nobody waits for it. The step itself goes on. */
export function unlessAborted<T>(
  step: Promise<T>,
  signal: AbortSignal,
  message = "Given up",
): Promise<T> {
  return new Promise((resolve, reject) => {
    const giveUp = () => reject(new Error(message));
    signal.addEventListener("abort", giveUp);
    step.then(resolve, reject).finally(() => signal.removeEventListener("abort", giveUp));
    if (signal.aborted) giveUp();
  });
}
