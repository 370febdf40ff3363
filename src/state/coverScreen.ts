import { getStore } from "./storeHandle";
import { setShowLoadingOverlay } from "./uiSection";

/** One entry for each caller that still needs the cover. */
const reasons = new Set<() => void>();

/** Covers the app. Returns a function that uncovers it, unless another caller still needs the cover. */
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
