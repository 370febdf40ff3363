import type { Page } from "@playwright/test";

type MeasuredWindow = Window & { firstScreenAt?: number; showSplashScreen?: boolean };

const MESSAGE = "First screen after";
const CLEARING_MS = 400;

/** The app's tab bar, or that of the almost empty app. */
const tabBar = "[role=navigation], [role=tablist]";

/** The first control that can be pressed. The almost empty app has only its tab bar. */
const usable = "[data-testid=microphone-driver], [role=tablist]";

export const firstScreen = (page: Page) => page.locator(tabBar).first().waitFor();

/** Makes each page log when its first screen can be used: rendered, painted, and without the splash screen. */
export async function watchFirstScreen(page: Page): Promise<void> {
  await page.addInitScript(
    ([selector, message]) => {
      const measured = window as MeasuredWindow;
      const painted = new MessageChannel();
      painted.port1.onmessage = () => {
        measured.firstScreenAt = performance.now();
        console.debug(message, measured.firstScreenAt);
      };
      const observer = new MutationObserver(() => {
        if (measured.showSplashScreen || !document.querySelector(selector)) return;
        observer.disconnect();
        requestAnimationFrame(() => painted.port2.postMessage(null));
      });
      observer.observe(document, { attributes: true, childList: true, subtree: true });
    },
    [usable, MESSAGE] as const,
  );
}

/** Milliseconds from navigation to the first usable screen. */
export async function openFirstScreen(page: Page, address: string): Promise<number> {
  await page.goto("about:blank");
  // The browser cleans up the former page on the same thread.
  await page.waitForTimeout(CLEARING_MS);
  // Polling the page would add ten milliseconds, so the page logs the time by itself.
  const told = page.waitForEvent("console", (message) => message.text().startsWith(MESSAGE));
  await page.goto(address, { waitUntil: "commit" });
  return Number((await told).text().slice(MESSAGE.length));
}

/** Bytes that the first screen loaded, without the content itself. */
export function firstLoadBytes(page: Page): Promise<number> {
  return page.evaluate(() => {
    const entries = [
      ...performance.getEntriesByType("navigation"),
      ...performance.getEntriesByType("resource"),
    ] as PerformanceResourceTiming[];
    return entries
      .filter(({ name }) => !/\/(api|files|_control)\//.test(name))
      .filter(({ startTime }) => startTime <= (window as MeasuredWindow).firstScreenAt!)
      .reduce((sum, { encodedBodySize }) => sum + encodedBodySize, 0);
  });
}
