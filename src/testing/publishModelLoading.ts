import { configureStore } from "@reduxjs/toolkit";
import type { AppStore } from "#/state/RootState";
import { modelLoadingReducer } from "#/offline/modelLoading/modelLoadingSection";
import { publishStore } from "#/state/storeHandle";

/** A store with only the section that records which models are loaded. */
export function publishModelLoading() {
  const store = configureStore({ reducer: { modelLoading: modelLoadingReducer } });
  publishStore(store as unknown as AppStore);
  return store;
}
