import { getStore } from "./storeHandle";
import { setShowLoadingOverlay } from "./uiSection";

/** Those who still need the cover. */
const reasons = new Set<() => void>();

/** Covers the app until the function given back is called, as long as nothing else keeps it covered. */
export function coverScreen(): () => void {
  const { dispatch, getState } = getStore();
  // The user has closed the cover, so earlier reasons no longer count.
  if (!getState().ui.showLoadingOverlay) reasons.clear();
  const uncover = () => {
    if (reasons.delete(uncover) && reasons.size === 0) dispatch(setShowLoadingOverlay(false));
  };
  reasons.add(uncover);
  dispatch(setShowLoadingOverlay(true));
  return uncover;
}
