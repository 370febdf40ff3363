export interface LatestOnly {
  /** Starts a run. Returns a function that tells whether it is still the latest one, to be called after every wait. */
  begin(): () => boolean;
  /** Marks all runs as outdated, as when a view closes or the user changes. */
  cancel(): void;
}

/** Keeps a late response from replacing a newer one: only the run that began last may store its result. */
export function createLatestOnly(): LatestOnly {
  let latest = 0;
  return {
    begin() {
      latest += 1;
      const run = latest;
      return () => run === latest;
    },
    cancel() {
      latest += 1;
    },
  };
}
