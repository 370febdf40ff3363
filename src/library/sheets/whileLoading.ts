import { getStore } from "#/state/storeHandle";
import { setShowLoadingOverlay } from "#/state/uiSection";

/** The newest work that the screen was covered for, until it has ended. */
let awaited: Promise<unknown> | undefined;

const cover = (isShown: boolean) => getStore().dispatch(setShowLoadingOverlay(isShown));

/** Keeps the screen from being touched until the work has ended, in whatever way. */
export function whileLoading<T>(work: () => Promise<T>): Promise<T> {
  cover(true);
  const running = work().finally(() => {
    // Whoever didn't wait for this may wait for something newer by now.
    if (awaited !== running) return;
    awaited = undefined;
    cover(false);
  });
  awaited = running;
  return running;
}

/** For whoever closed the cover and then asks again for what is still under way. */
export function waitOn(): void {
  if (awaited) cover(true);
}
