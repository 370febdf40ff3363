import { coverScreen } from "#/state/coverScreen";

/** The newest work that hasn't ended. */
let underWay: Promise<unknown> | undefined;

/** Keeps the screen from being touched until the work has ended, in whatever way. */
export function whileLoading<T>(work: () => Promise<T>): Promise<T> {
  const uncover = coverScreen();
  const running = work().finally(() => {
    if (underWay === running) underWay = undefined;
    uncover();
  });
  underWay = running;
  return running;
}

/** For whoever closed the cover and then asks again for what is still under way. */
export function waitOn(): void {
  if (underWay) void Promise.allSettled([underWay]).then(coverScreen());
}
