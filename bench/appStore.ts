import type { Page } from "@playwright/test";

/** As much of the app's store as is measured. */
interface AppStore {
  getState(): { settings: { activeTargetLocale?: string } };
  dispatch(action: { type: string; payload: unknown }): void;
  subscribe(listener: () => void): () => void;
}

export type StoreWindow = Window & { appStore: AppStore };

/** Finds the store of the built app, which it shows to nobody, through what React keeps at the root. */
export function findStore(page: Page): Promise<void> {
  return page.evaluate(() => {
    interface Fiber {
      memoizedProps?: { store?: AppStore };
      child?: Fiber;
    }
    const root = document.getElementById("root") as unknown as Record<string, Fiber>;
    const key = Object.keys(root).find((name) => name.startsWith("__reactContainer$"));
    let fiber: Fiber | undefined = key ? root[key] : undefined;
    while (fiber && !fiber.memoizedProps?.store) fiber = fiber.child;
    if (!fiber?.memoizedProps?.store) throw new Error("The store is not where it was.");
    (window as unknown as StoreWindow).appStore = fiber.memoizedProps.store;
  });
}
