export interface LatestOnly {
  /** Starts a run and gives its question "am I still the latest?", to be asked after every wait. */
  begin(): () => boolean;
  /** Makes every run under way outdated, as when a view goes away or the user changes. */
  cancel(): void;
}

/** Keeps a late reply from replacing a newer one: only the run begun last may store its result. */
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
