/** Acts once, when the first of the signals fires; at once when one has. Gives the way to stop listening. */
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

/** Gives the outcome of the work, or fails once one of the signals fires. The work itself goes on. */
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
