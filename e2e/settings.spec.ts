import { expect, test } from "./fixtures";
import { signIn } from "./signIn";

test("the settings change the text at once, and lead out of the app", async ({ page, control }) => {
  await signIn(page, "bo@clinic.example");
  await page.getByTestId("side-menu-button").click();
  await page
    .getByRole("dialog", { name: "Settings" })
    .getByText("Settings", { exact: true })
    .click();

  const title = page.getByText("Accessibility", { exact: true });
  const heightBefore = (await title.boundingBox())!.height;
  await page.getByRole("slider", { name: "Text size" }).focus();
  for (let step = 0; step < 5; step++) await page.keyboard.press("ArrowRight");
  await expect(page.getByText("Text size: 1.5x")).toBeVisible();
  expect((await title.boundingBox())!.height).toBeGreaterThan(1.3 * heightBefore);
  await page.reload();
  await expect(page.getByText("Text size: 1.5x")).toBeVisible();

  await page.getByRole("button", { name: "Sign out" }).click();
  await expect(page.getByRole("button", { name: "Create free account" })).toBeVisible();
  await expect(page.getByText("You have been signed out.")).toBeVisible();
  await expect.poll(() => control.requests("POST", "/api/account/logout")).toHaveLength(1);
  await page.goBack();
  await expect(page.getByRole("button", { name: "Sign out" })).toHaveCount(0);
});
