/*
 * Finds a navigation object in the React tree of the running page and calls it there. The app must
 * have rendered before the call, or the search ends in an error.
 */
import type { Page } from "@playwright/test";

/** Opens a screen that no other screen of the phone app leads to. The phone app has no addresses. */
export function openRoute(page: Page, name: string, params?: object): Promise<void> {
  return page.evaluate(
    ([route, given]) => {
      type Fiber = { child?: Fiber; sibling?: Fiber; memoizedProps?: { navigation?: Navigation } };
      type Navigation = { navigate?(name: string, params: unknown, options: object): void };
      const root = document.getElementById("root") as unknown as Record<string, Fiber>;
      // React adds a random suffix to this key, so it is found by its prefix.
      const waiting = [root[Object.keys(root).find((key) => key.startsWith("__reactContainer"))!]!];
      for (let fiber = waiting.pop(); fiber; fiber = waiting.pop()) {
        const navigation = fiber.memoizedProps?.navigation;
        if (navigation?.navigate) return navigation.navigate(route, given, { pop: true });
        // The child is pushed last and popped first, so the search goes down before it goes
        // sideways.
        if (fiber.sibling) waiting.push(fiber.sibling);
        if (fiber.child) waiting.push(fiber.child);
      }
      throw new Error("The app has no navigation.");
    },
    [name, params] as const,
  );
}
