import type { Page } from "@playwright/test";
import { findStore, type StoreWindow } from "./appStore";
import { longestBlock } from "./blockedTime";
import { median, repeat } from "./figures";
import { firstLoadBytes, firstScreen, openFirstScreen } from "./firstScreen";
import { choosePatientLanguage, openPatientLanguages, settle } from "./returningUser";
import { scrollBackAndForth } from "./scrolling";

const FRAME_MS = 1000 / 60;

/** The app and the almost empty ones alternate, so that other load on the machine affects all of them. */
export async function measureStart(page: Page, app: string, emptyApp: string, emptiestApp: string) {
  // The browser caches compiled code only from the second visit on.
  const visits = [app, emptyApp, emptiestApp];
  for (const address of [...visits, ...visits, app]) {
    await openFirstScreen(page, address);
    await settle(page);
  }
  const runs = await repeat(21, async () => {
    const emptiest = await openFirstScreen(page, emptiestApp);
    const empty = await openFirstScreen(page, emptyApp);
    const full = await openFirstScreen(page, app);
    const bytes = await firstLoadBytes(page);
    await settle(page);
    return { emptiest, empty, full, bytes };
  });
  return {
    app: median(runs.map(({ full }) => full)),
    empty: median(runs.map(({ empty }) => empty)),
    emptiest: median(runs.map(({ emptiest }) => emptiest)),
    bytes: median(runs.map(({ bytes }) => bytes)),
  };
}

/** Milliseconds from a changed setting until it is saved, including all rendering. */
export async function measureChangedSetting(page: Page, app: string): Promise<number> {
  await openFirstScreen(page, app);
  await settle(page);
  await findStore(page);
  const change = (run: number) =>
    longestBlock(page, async () => {
      await page.evaluate(
        (speed) => {
          const { appStore } = window as unknown as StoreWindow;
          appStore.dispatch({ type: "settings/setSoundPlaySpeed", payload: speed });
        },
        1 + run / 10,
      );
      await page.waitForTimeout(600);
    });
  await change(1);
  const blocked = median(await repeat(7, (run) => change(run + 2)));
  // At any speed but the usual one, generated speech starts later and in another way.
  await change(0);
  return blocked;
}

export async function measureScrolling(page: Page, address: string): Promise<number> {
  await page.goto(address);
  await page.getByTestId("language-search").waitFor();
  await settle(page);
  return scrollBackAndForth(page);
}

type ReadingWindow = Window & { phrasesReadAt?: number };

/** Records when the app has received the text of a list of phrases. */
const watchReading = (page: Page): Promise<void> =>
  page.evaluate(() => {
    const { text } = Response.prototype;
    Response.prototype.text = async function () {
      const value = await text.call(this);
      if (this.url.includes("/api/phrase/app"))
        (window as ReadingWindow).phrasesReadAt = performance.now();
      return value;
    };
  });

/**
 * The frames from the backend's response until the new phrases are stored and rendered, and until the app has
 * received its text.
 */
export async function measureLanguageSwitch(page: Page, app: string) {
  await page.goto(`${app}/library`);
  await firstScreen(page);
  await findStore(page);
  await watchReading(page);
  const runs = await repeat(7, async (run) => {
    const culture = run % 2 ? "fr-FR" : "de-DE";
    await openPatientLanguages(page);
    const drawn = page.evaluate(
      (wanted) =>
        new Promise<number>((resolve) => {
          const { appStore } = window as unknown as StoreWindow;
          const leave = appStore.subscribe(() => {
            if (appStore.getState().settings.activeTargetLocale !== wanted) return;
            leave();
            requestAnimationFrame(() => setTimeout(() => resolve(performance.now())));
          });
        }),
      culture,
    );
    await choosePatientLanguage(page, culture);
    const drawnAt = await drawn;
    const { answeredAt, readAt } = await page.evaluate(
      ([wanted, end]) => ({
        readAt: (window as ReadingWindow).phrasesReadAt!,
        answeredAt: Math.max(
          ...(performance.getEntriesByType("resource") as PerformanceResourceTiming[])
            .filter(({ name }) => /\/api\/(phrase\/app|AppText)/.test(name))
            .filter(({ name, responseEnd }) => name.includes(wanted) && responseEnd < end)
            .map(({ responseEnd }) => responseEnd),
        ),
      }),
      [culture, drawnAt] as const,
    );
    return {
      drawn: (drawnAt - answeredAt) / FRAME_MS,
      read: Math.max(0, readAt - answeredAt) / FRAME_MS,
    };
  });
  return {
    drawn: median(runs.map(({ drawn }) => drawn)),
    read: median(runs.map(({ read }) => read)),
  };
}
