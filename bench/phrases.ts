import type { Page } from "@playwright/test";
import { longestBlock } from "./blockedTime";
import { median, repeat } from "./figures";
import { settle } from "./returningUser";
import { scrollBackAndForth } from "./scrolling";

type ListeningWindow = Window & { tappedAt?: number };

const MESSAGE = "First sound after";

/** Logs how long after the last tap each sound starts. */
export async function watchSounds(page: Page): Promise<void> {
  await page.addInitScript((message) => {
    const listening = window as ListeningWindow;
    window.addEventListener("click", ({ timeStamp }) => (listening.tappedAt = timeStamp), true);
    const { play } = HTMLMediaElement.prototype;
    HTMLMediaElement.prototype.play = function () {
      const tell = () => console.debug(message, performance.now() - listening.tappedAt!);
      this.addEventListener("playing", tell, { once: true });
      return play.call(this);
    };
  }, MESSAGE);
}

/** Milliseconds from the tap in `action` to the sound that follows. */
async function firstSoundAfter(page: Page, action: () => Promise<unknown>): Promise<number> {
  const told = page.waitForEvent("console", (message) => message.text().startsWith(MESSAGE));
  await action();
  return Number((await told).text().slice(MESSAGE.length));
}

const phrases = (page: Page) => page.getByRole("menuitem", { name: /^Do you have/ });

/**
 * Like a finger, it rests for a moment, in which the page can already work. An instant click would make one task of
 * everything.
 */
async function tap(page: Page, place: number): Promise<void> {
  const { x, y, width, height } = (await phrases(page).nth(place).boundingBox())!;
  await page.mouse.move(x + width / 2, y + Math.min(height / 2, 30));
  await page.mouse.down();
  await page.waitForTimeout(80);
  await page.mouse.up();
}

export async function openPhraseList(page: Page, address: string): Promise<void> {
  await page.goto(address);
  await phrases(page).first().waitFor();
  await settle(page);
}

/** The time that the browser itself needs for a sound in memory. */
const plainSound = (page: Page) =>
  page.evaluate(async (address) => {
    const sound = URL.createObjectURL(await (await fetch(address)).blob());
    const start = performance.now();
    const player = new Audio(sound);
    await new Promise((resolve) => {
      player.addEventListener("playing", resolve, { once: true });
      void player.play();
    });
    const passed = performance.now() - start;
    player.pause();
    return passed;
  }, "/files/sounds/en101n.wav");

/** Plays each phrase twice: first fetched, then from the device. */
export async function measureFirstSound(page: Page) {
  const runs = await repeat(7, async (run) => {
    const plain = await plainSound(page);
    const phrase = phrases(page).nth(run);
    const open = () => phrase.click();
    const fetched = await firstSoundAfter(page, open);
    // An earlier press would count as a double press.
    const pause = () => page.waitForTimeout(400);
    await pause();
    await phrase.click();
    await pause();
    const kept = await firstSoundAfter(page, open);
    await pause();
    await phrase.click();
    return { plain, fetched, kept };
  });
  return {
    plain: median(runs.map(({ plain }) => plain)),
    fetched: median(runs.map(({ fetched }) => fetched)),
    kept: median(runs.map(({ kept }) => kept)),
  };
}

export async function measurePhraseList(page: Page): Promise<{ scroll: number; open: number }> {
  const opened = await repeat(8, (run) =>
    longestBlock(page, async () => {
      await tap(page, run % 4);
      await page.waitForTimeout(400);
    }),
  );
  return { open: median(opened), scroll: await scrollBackAndForth(page) };
}

/** Types into the search of an open list: every letter changes the phrases. */
export async function measureListSearch(page: Page): Promise<number> {
  await page.getByRole("button", { name: "Search" }).first().click();
  await page.getByRole("searchbox", { name: "Search" }).click();
  const type = (key: string) =>
    longestBlock(page, async () => {
      await page.keyboard.press(key);
      await page.waitForTimeout(600);
    });
  const blocked: number[] = [];
  for (const key of "pain in") blocked.push(await type(key));
  return Math.max(...blocked);
}
