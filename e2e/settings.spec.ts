/*
 * Changes settings through their controls, reloads the page and checks that they are still in
 * effect. The reload is what separates a stored value from one that only the screen shows. Signing
 * out and a refused save are covered too, with control counting the requests behind them.
 */
import { expect, test } from "./fixtures";
import { openSettings } from "./openSettings";
import { signIn } from "./signIn";

test("the settings change the text size at once, and open pages outside the app", async ({
  page,
  control,
}) => {
  await signIn(page, "bo@clinic.example");
  await openSettings(page);

  const title = page.getByText("Accessibility", { exact: true });
  const heightBefore = (await title.boundingBox())!.height;
  await page.getByRole("slider", { name: "Text size" }).focus();
  for (let step = 0; step < 5; step++) await page.keyboard.press("ArrowRight");
  await expect(page.getByText("Text size: 1.5x")).toBeVisible();
  // Compares the rendered height, not just the label. At 1.5x a title 20 px high should grow to
  // about 30 px, and anything above 26 px passes, which leaves room for rounding.
  expect((await title.boundingBox())!.height).toBeGreaterThan(1.3 * heightBefore);
  await page.reload();
  await expect(page.getByText("Text size: 1.5x")).toBeVisible();

  await page.getByRole("button", { name: "Sign out" }).click();
  await expect(page.getByRole("button", { name: "Create free account" })).toBeVisible();
  await expect(page.getByText("You are signed out.")).toBeVisible();
  // Polled because the landing screen may show before the request is recorded; a second logout
  // would fail the check.
  await expect.poll(() => control.requests("POST", "/api/account/logout")).toHaveLength(1);
  await page.goBack();
  await expect(page.getByRole("button", { name: "Sign out" })).toHaveCount(0);
});

test("each setting is kept after a reload, and a refused one is reset", async ({
  page,
  control,
}) => {
  await signIn(page, "bo@clinic.example");
  await expect(page.getByRole("navigation")).toBeVisible();
  const row = (name: string) => page.getByRole("switch", { name, exact: true });

  await page.goto("/settings");
  const rows = ["Show replies under phrases", "Phrase library", "Live translate"];
  // All three start switched on, so one click turns each off.
  for (const name of rows) await row(name).click();
  await page.getByRole("slider", { name: /^Playback speed/ }).focus();
  await page.keyboard.press("ArrowLeft");
  await page.reload();
  for (const name of rows) await expect(row(name)).not.toBeChecked();
  await expect(page.getByText("Playback speed: 0.9x")).toBeVisible();

  await page.goto("/live-translate-settings");
  await page.getByRole("radio", { name: "Faster" }).click();
  await page.reload();
  await expect(page.getByRole("radio", { name: "Faster" })).toBeChecked();

  await page.goto("/customize-phrase-library");
  // Only the next save is refused, so the same switch can be used again right after it has been
  // reset.
  await control.next({ method: "POST", path: "/api/user/settings", status: 500 });
  await row("Children").click();
  await expect(page.getByText("Something went wrong. Please try again.")).toBeVisible();
  await expect(row("Children")).not.toBeChecked();
  await row("Children").click();
  // Waits for the refused and the repeated save. Reloading before the second one is sent could
  // lose it.
  await expect.poll(() => control.requests("POST", "/api/user/settings")).toHaveLength(2);
  await page.reload();
  await expect(row("Children")).toBeChecked();
});
