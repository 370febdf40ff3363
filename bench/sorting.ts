import type { Page } from "@playwright/test";
import { Control } from "../e2e/fixtures";
import { longestBlock } from "./blockedTime";
import { median, repeat } from "./figures";
import { settle } from "./returningUser";

const FRAME_MS = 1000 / 60;
const CLINIC = 21;

/** Adds this many playlists to the user's clinic, and lets the user sort them. */
async function shareMorePlaylists(origin: string, count: number): Promise<void> {
  const control = new Control(origin);
  await control.patch("users", "u2", { clinics: [{ clinicId: CLINIC, role: "Admin" }] });
  for (let n = 1; n <= count; n++)
    await control.patch("playlists", 5000 + n, {
      name: `Shared ${n}`,
      labels: [101],
      clinicId: CLINIC,
    });
}

/** The longest blocked time while one playlist is dragged up and down among many others. */
export async function measureSorting(page: Page, origin: string, count: number): Promise<number> {
  await shareMorePlaylists(origin, count);
  await page.goto(`${origin}/library`);
  await settle(page);
  await page.reload();
  await page.getByText(`Shared ${count}`, { exact: true }).waitFor();
  await page.getByRole("button", { name: "Customize" }).last().click();
  await page.getByText("Change order").click();
  const handle = page.getByRole("slider").nth(2);
  await handle.scrollIntoViewIfNeeded();
  await settle(page);

  const drag = async (distance: number) => {
    const box = (await handle.boundingBox())!;
    const [x, y] = [box.x + box.width / 2, box.y + box.height / 2];
    await page.mouse.move(x, y);
    const blocked = await longestBlock(page, async () => {
      await page.mouse.down();
      for (let step = 1; step <= 60; step++) {
        await page.mouse.move(x, y + distance * Math.sin((step / 60) * Math.PI));
        await page.waitForTimeout(FRAME_MS);
      }
      await page.mouse.up();
      await page.waitForTimeout(400);
    });
    return blocked;
  };
  return median(await repeat(5, () => drag(250)));
}
