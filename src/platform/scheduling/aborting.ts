/**
 * Calls `act` once, when the first of the signals aborts, or at once if one already has. Returns a function that stops
 * listening.
 */
export function whenAborted(signals: readonly AbortSignal[], act: () => void): () => void {
  const stop = () => {
    for (const signal of signals) signal.removeEventListener("abort", run);
  };
  const run = () => {
    stop();
    act();
  };
  if (signals.some(({ aborted }) => aborted)) act();
  else for (const signal of signals) signal.addEventListener("abort", run);
  return stop;
}

/** Settles like the work, or rejects when one of the signals aborts. The work itself continues. */
export function unlessAborted<T>(
  work: Promise<T>,
  signals: readonly AbortSignal[],
  reason = () => new Error("Given up"),
): Promise<T> {
  return new Promise((resolve, reject) => {
    const stop = whenAborted(signals, () => reject(reason()));
    work.then(resolve, reject).finally(stop);
  });
}
