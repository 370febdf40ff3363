import type { Page } from "@playwright/test";

/** By way of the side menu, from the only tab that was opened so far or from the first of them. */
export async function openSettings(page: Page) {
  await page.getByTestId("side-menu-button").first().click();
  await page
    .getByRole("dialog", { name: "Settings" })
    .getByText("Settings", { exact: true })
    .click();
}
