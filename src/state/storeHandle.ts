import type { AppStore } from "#/state/RootState";

type StoreHolder = { store?: AppStore };

/** Gives the store to code outside of views. */
export function getStore(): AppStore {
  const { store } = globalThis as StoreHolder;
  if (!store) throw new Error("The store does not exist yet");
  return store;
}

export function publishStore(store: AppStore): void {
  (globalThis as StoreHolder).store = store;
}
