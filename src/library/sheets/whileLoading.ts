import { coverScreen } from "#/state/coverScreen";

/** The latest work that is still running. */
let underWay: Promise<unknown> | undefined;

/** Covers the screen until the work has succeeded or failed. */
export function whileLoading<T>(work: () => Promise<T>): Promise<T> {
  const uncover = coverScreen();
  const running = work().finally(() => {
    if (underWay === running) underWay = undefined;
    uncover();
  });
  underWay = running;
  return running;
}

/** Covers the screen again, when the user has closed the cover and repeats the press. */
export function waitOn(): void {
  if (underWay) void Promise.allSettled([underWay]).then(coverScreen());
}
