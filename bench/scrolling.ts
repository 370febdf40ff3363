import type { Page } from "@playwright/test";
import { longestBlock } from "./blockedTime";
import { median, repeat } from "./figures";

const FRAME_MS = 1000 / 60;

/** The longest blocked time while the element in the middle of the page scrolls a hundred rows down or up. */
export async function scrollBackAndForth(page: Page): Promise<number> {
  await page.mouse.move(195, 500);
  const scroll = (distance: number) =>
    longestBlock(page, async () => {
      for (let step = 0; step < 60; step++) {
        await page.mouse.wheel(0, distance);
        await page.waitForTimeout(FRAME_MS);
      }
    });
  return median(await repeat(6, (run) => scroll(run % 2 ? -120 : 120)));
}
