import type { Page } from "@playwright/test";

/** Signs a sample user in by name and password, from the landing screen. */
export async function signIn(page: Page, name: string, password = "test1234") {
  await page.goto("/");
  await page.getByRole("button", { name: "Sign in" }).click();
  await page.getByLabel("Email or username").fill(name);
  await page.getByRole("button", { name: "Continue", exact: true }).click();
  await page.getByRole("textbox", { name: "Password", exact: true }).fill(password);
  await page.getByRole("button", { name: "Sign in" }).click();
}
