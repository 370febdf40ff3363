import type { Page } from "@playwright/test";

/** Opens the settings through the side menu. */
export async function openSettings(page: Page) {
  await page.getByTestId("side-menu-button").first().click();
  await page
    .getByRole("dialog", { name: "Settings" })
    .getByText("Settings", { exact: true })
    .click();
}
