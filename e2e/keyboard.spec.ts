/*
 * Follows the keyboard focus through signing in, choosing a clinic, screens, search and playlists.
 * Keys sent through the keyboard go to whatever has the focus, so those steps depend on the focus
 * being right, while press on a locator focuses its element first. After each change the tests
 * check where the focus has landed, since losing it would send a keyboard user back to the start
 * of the page.
 */
import { button } from "./button";
import { expect, test } from "./fixtures";
import { signIn } from "./signIn";

test("a user with a keyboard only gets from the first screen to the chosen clinic, and back from a screen", async ({
  page,
}) => {
  const { keyboard } = page;
  await page.goto("/");
  await page.getByRole("button", { name: "Sign in" }).press("Enter");
  await expect(page.getByRole("heading", { name: "Sign in" })).toBeFocused();

  // Two steps lead from the focused heading to the email field. Another focusable element between
  // them would send the typed address to the wrong place.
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
  // The next stop after the password is the control that shows it, and Space presses it.
  await keyboard.press("Tab");
  await keyboard.press("Space");
  await expect(password).not.toHaveAttribute("type", "password");

  await keyboard.press("Shift+Tab");
  // Selects the first attempt, so that typing replaces it instead of adding to it.
  await keyboard.press("ControlOrMeta+A");
  await keyboard.type("wrong too");
  const logIn = page.getByRole("button", { name: "Sign in" });
  await logIn.press("Enter");
  await expect(page.getByText("That password isn’t right")).toBeVisible();
  // Sent from the button this time, so the focus stays there. After Enter in the field it stayed
  // in the field.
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
  // Going back returns the focus to the button that opened the screen, not to the top.
  await expect(openLog).toBeFocused();
});

test("the keyboard focus stays near an element that has disappeared", async ({ page }) => {
  await signIn(page, "cleo@clinic.example");
  await expect(page.getByRole("navigation")).toBeVisible();
  await page.goto("/verified-phrases");
  await button(page, "Search phrases").press("Enter");
  await expect(page.getByTestId("verified-search-input")).toBeFocused();
  await page.keyboard.press("Escape");
  await expect(button(page, "Search phrases")).toBeFocused();

  await page.goto("/library");
  // Opens the options of one playlist and presses an action in the dialog. It needs the library to
  // be open, so both uses load that page first.
  const choose = async (action: string) => {
    await button(page, "Playlist options: Ward list").press("Enter");
    await page.getByRole("dialog").getByRole("button", { name: action }).press("Enter");
  };
  await choose("Edit playlist");
  await expect(page.getByRole("heading", { name: "Edit playlist" })).toBeFocused();
  const removers = button(page, /^Remove: /);
  await expect(removers).toHaveCount(2);
  await removers.first().press("Enter");
  // The check of the focus needs a single match, so the removed row has to be gone first.
  await expect(removers).toHaveCount(1);
  await expect(removers).toBeFocused();

  await page.goto("/library");
  await choose("Remove playlist");
  await page.getByRole("alertdialog").getByRole("button", { name: "OK" }).press("Enter");
  // The options button has disappeared together with its playlist, so the focus has to move to
  // another element of the library.
  await expect(button(page, /^Discharge\. /)).toBeFocused();
});
