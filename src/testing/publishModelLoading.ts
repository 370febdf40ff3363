import { configureStore } from "@reduxjs/toolkit";
import type { AppStore } from "#/state/RootState";
import { modelLoadingReducer } from "#/offline/modelLoading/modelLoadingSection";
import { publishStore } from "#/state/storeHandle";

/** The part of the store that hears of every model that is loaded. */
export function publishModelLoading() {
  const store = configureStore({ reducer: { modelLoading: modelLoadingReducer } });
  publishStore(store as unknown as AppStore);
  return store;
}
