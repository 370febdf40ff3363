import type { Page } from "@playwright/test";
import { median, repeat } from "./figures";
import { settle } from "./returningUser";

type TurnWindow = Window & { submittedAt?: number; heardAt?: number };

/** What a translation takes on its way through a mobile network. */
const TRANSLATION_MS = 300;

/** Notes when a turn was submitted, and when the first sound after it began. */
export const watchTurns = (page: Page): Promise<unknown> =>
  page.addInitScript(() => {
    const turn = window as TurnWindow;
    window.addEventListener(
      "click",
      ({ timeStamp }) => {
        turn.submittedAt = timeStamp;
        turn.heardAt = undefined;
      },
      true,
    );
    const { start } = AudioBufferSourceNode.prototype;
    AudioBufferSourceNode.prototype.start = function (...when) {
      turn.heardAt ??= performance.now();
      return start.apply(this, when);
    };
  });

/** Milliseconds between the end of a typed turn and its sound in which the app doesn't wait for the server. */
export async function measureTurns(page: Page, app: string): Promise<number> {
  await page.goto(`${app}/live-translate`);
  await settle(page);
  await page.getByTestId("live-translate-driver").click();
  const added = await repeat(9, async (run) => {
    if (run > 0)
      await page
        .getByTestId("live-translate-driver")
        .last()
        .getByRole("button", { name: "New translation" })
        .click();
    await page.getByRole("textbox").last().fill(`This is turn number ${run}.`);
    await fetch(`${app}/_control/next`, {
      method: "POST",
      headers: { "Content-Type": "application/json" },
      body: JSON.stringify({
        path: "/api/live-translation/translate",
        delayMs: TRANSLATION_MS,
      }),
    });
    // The browser notes 250 requests and no more.
    await page.evaluate(() => performance.clearResourceTimings());
    await page.getByTestId("live-translate-submit").last().click();
    // Noted at their end, when the speech has long begun.
    await page.waitForFunction(
      () =>
        (window as TurnWindow).heardAt !== undefined &&
        performance.getEntriesByType("resource").some(({ name }) => name.includes("/text-to-")),
    );
    return page.evaluate(() => {
      const { submittedAt = 0, heardAt = 0 } = window as TurnWindow;
      const asked = (performance.getEntriesByType("resource") as PerformanceResourceTiming[])
        .filter(({ startTime }) => startTime >= submittedAt)
        .filter(({ name }) => name.includes("/api/live-translation/"));
      const speech = asked.find(({ name }) => name.includes("text-to-speech"));
      const texts = asked.filter((entry) => entry !== speech);
      if (!speech) throw new Error("Nothing was spoken.");
      const translating =
        Math.max(...texts.map(({ responseEnd }) => responseEnd)) -
        Math.min(...texts.map(({ startTime }) => startTime));
      return heardAt - submittedAt - translating - (speech.responseStart - speech.startTime);
    });
  });
  // The first ones warm up what the others find.
  return median(added.slice(2));
}
