/*
 * Runs the shared conversation tests against the web build, and adds one in which the microphone
 * hears the page itself.
 */
import { hearOwnSounds } from "./echoingRoom";
import { describeConversations, openTab, start, startButton } from "./handsFreeJourneys";
import { expect, test } from "./microphone";

test.use({ build: "web" });
describeConversations();

test("a conversation that hears only the phone's own sound ends by itself", async ({ page }) => {
  // Must come before the page opens.
  await hearOwnSounds(page);
  await openTab(page);
  await start(page);
  await expect(page.getByRole("alertdialog")).toBeVisible({ timeout: 20_000 });
  await page.getByRole("alertdialog").getByRole("button").click();
  await expect(startButton(page)).toBeEnabled();
});
