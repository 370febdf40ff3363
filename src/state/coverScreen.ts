import { getStore } from "./storeHandle";
import { setShowLoadingOverlay } from "./uiSection";

/** What the screen is covered for. */
const reasons = new Set<() => void>();

/** Covers the app until the function given back is called, as long as nothing else keeps it covered. */
export function coverScreen(): () => void {
  const { dispatch, getState } = getStore();
  // Whoever closed the cover waits no longer for what it was there for.
  if (!getState().ui.showLoadingOverlay) reasons.clear();
  const uncover = () => {
    if (reasons.delete(uncover) && reasons.size === 0) dispatch(setShowLoadingOverlay(false));
  };
  reasons.add(uncover);
  dispatch(setShowLoadingOverlay(true));
  return uncover;
}
