import { getStore } from "#/state/storeHandle";
import { setShowLoadingOverlay } from "#/state/uiSection";

/** Keeps the screen from being touched until the work has ended, in whatever way. */
export function whileLoading<T>(work: () => Promise<T>): Promise<T> {
  const { dispatch } = getStore();
  dispatch(setShowLoadingOverlay(true));
  return work().finally(() => dispatch(setShowLoadingOverlay(false)));
}
