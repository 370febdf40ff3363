import { expect, test } from "./fixtures";

test("a user without a mouse gets from the first screen to the chosen clinic, and back from a screen", async ({
  page,
}) => {
  const { keyboard } = page;
  await page.goto("/");
  await page.getByRole("button", { name: "Sign in" }).press("Enter");
  await expect(page.getByRole("heading", { name: "Sign in" })).toBeFocused();

  await keyboard.press("Tab");
  await keyboard.press("Tab");
  await keyboard.type("anna@clinic.example");
  await keyboard.press("Enter");
  const password = page.getByRole("textbox", { name: "Password", exact: true });
  await expect(password).toBeFocused();
  await keyboard.type("wrong one");
  await keyboard.press("Enter");
  await expect(page.getByText("That password isn’t right")).toBeVisible();
  await expect(password).toBeFocused();
  await keyboard.press("Tab");
  await keyboard.press("Space");
  await expect(password).not.toHaveAttribute("type", "password");

  await keyboard.press("Shift+Tab");
  await keyboard.press("ControlOrMeta+A");
  await keyboard.type("wrong too");
  const logIn = page.getByRole("button", { name: "Sign in" });
  await logIn.press("Enter");
  await expect(page.getByText("That password isn’t right")).toBeVisible();
  await expect(logIn).toBeFocused();
  await password.fill("test1234");
  await keyboard.press("Enter");
  await expect(page.getByRole("heading", { name: "Choose organization" })).toBeFocused();
  await page.getByRole("menuitem", { name: "Northside" }).press("Space");
  await expect(page.getByRole("heading", { name: "Choose clinic" })).toBeFocused();
  await page.getByRole("menuitem", { name: "North Ward" }).press("Space");
  await expect(page.getByRole("navigation")).toBeVisible();

  const openLog = page.getByRole("button", { name: "Open session log" });
  await openLog.press("Enter");
  await expect(page.getByRole("heading", { name: "Session log" })).toBeFocused();
  await page.getByRole("button", { name: "Go back" }).press("Enter");
  await expect(openLog).toBeFocused();
});
