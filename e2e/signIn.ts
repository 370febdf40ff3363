import type { Page } from "@playwright/test";
import { saveTexts } from "./storedSession";
import { TestClient } from "./testClient";

/** Signs in a sample user by name and password, from the landing screen. */
export async function typeSignIn(page: Page, name: string, password = "test1234") {
  await page.goto("/");
  await page.getByRole("button", { name: "Sign in" }).click();
  await page.getByLabel("Email or username").fill(name);
  await page.getByRole("button", { name: "Continue", exact: true }).click();
  await page.getByRole("textbox", { name: "Password", exact: true }).fill(password);
  await page.getByRole("button", { name: "Sign in" }).click();
}

/** Opens the app with a stored session. Typing the password each time would double the duration of most journeys. */
export async function signIn(page: Page, name: string, password?: string) {
  await page.goto("/pages/faq");
  const client = new TestClient(new URL(page.url()).origin);
  const { token, refreshToken, tokenExpiryDate, roles } = await client.openSession(name, password);
  await saveTexts(page, {
    "narvo.kvo.token": token,
    "narvo.kvo.refreshToken": refreshToken,
    "narvo.kvo.tokenExpiryDate": tokenExpiryDate,
    "narvo.kvo.userRoles": JSON.stringify(roles),
  });
  await page.goto("/");
}
