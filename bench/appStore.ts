import type { Page } from "@playwright/test";

/** The part of the app's store that is measured. */
interface AppStore {
  getState(): { settings: { activeTargetLocale?: string } };
  dispatch(action: { type: string; payload: unknown }): void;
  subscribe(listener: () => void): () => void;
}

export type StoreWindow = Window & { appStore: AppStore };

/** Finds the store of the built app through React's data at the root element, since the app doesn't export it. */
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
