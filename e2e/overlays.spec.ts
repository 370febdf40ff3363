/*
 * Checks the sheets and overlays that open above a screen: what the back button, a reload, a
 * failed download of code and the keyboard do to them. The tests watch the address as well as the
 * page, because a closed sheet must not leave its address behind. openUsers brings the later tests
 * to the user list, whose five rows show that it has loaded.
 */
import { button } from "./button";
import { expect, test, type Page } from "./fixtures";
import { signIn } from "./signIn";

const tab = (page: Page, name: string) =>
  page.getByRole("navigation").getByRole("button", { name, exact: true });
const dialog = (page: Page) => page.getByRole("dialog");
const language = (page: Page, code: string) => page.getByTestId(`language-option-${code}`);

async function openUsers(page: Page) {
  await signIn(page, "cleo@clinic.example");
  await expect(tab(page, "Library")).toBeVisible();
  await page.goto("/manage-users");
  await expect(page.getByRole("listitem")).toHaveCount(5);
}

test("a choice in sheets returns to the screen before, in the address, too", async ({
  page,
  control,
}) => {
  await signIn(page, "bo@clinic.example");
  await tab(page, "Library").click();
  // The pattern leaves the current language open, since the button's name contains it.
  await button(page, /^Choose patient language: /).click();
  await expect(page).toHaveURL("/library/target-language");

  // The back button closes the sheet, not the screen.
  await language(page, "ar-SA").first().click();
  // A sheet can be in the page while it is still outside the screen, so being visible isn't enough
  // here.
  await expect(page.getByTestId("language-dialect-ar-EG")).toBeInViewport();
  await page.goBack();
  await expect(page.getByTestId("language-dialect-ar-EG")).toHaveCount(0);
  await expect(page).toHaveURL("/library/target-language");

  await language(page, "ar-SA").first().click();
  await page.getByTestId("language-dialect-ar-EG").click();
  // Slows down the phrases that the choice below loads, so that the loading overlay stays long
  // enough to be checked.
  await control.next({ path: "/api/phrase/app", delayMs: 1500 });
  await page.getByTestId("language-gender-male").click();

  // Nothing below the loading overlay can be pressed.
  await expect(page.getByRole("progressbar").last()).toBeVisible();
  await expect(page.locator("[inert]").first()).toBeAttached();
  await expect(button(page, "Choose patient language: Arabic (Egypt), Male")).toBeVisible();
  await expect(page.locator("[inert]").getByRole("navigation")).toHaveCount(0);

  // All sheets have closed by now. The address is the one that a reload opens.
  await page.waitForTimeout(500);
  await page.reload();
  await expect(button(page, "Choose patient language: Arabic (Egypt), Male")).toBeVisible();
  await expect(page).toHaveURL("/library");
});

test("a sheet that fails to load says so, and opens at the next press", async ({ page }) => {
  await openUsers(page);
  // The star stands for the part of the file name that changes with each build.
  const code = "**/InviteUserBottomSheet-*.js";
  await page.route(code, (route) => route.abort());
  await button(page, "Invite user").click();
  await page.getByRole("alertdialog").getByRole("button").click();
  await expect(page.getByRole("listitem")).toHaveCount(5);

  await page.unroute(code);
  // The second download works but takes 1.5 seconds, and the one press must still open the sheet.
  await page.route(code, async (route) => {
    await new Promise((wait) => setTimeout(wait, 1500));
    await route.continue();
  });
  await button(page, "Invite user").click();
  await expect(dialog(page).getByRole("textbox")).toBeInViewport();
});

for (const [screen, viewport] of Object.entries({
  phones: { width: 390, height: 844 },
  tablets: { width: 1024, height: 768 },
})) {
  test(`a sheet keeps the keyboard focus inside and returns it on ${screen}`, async ({ page }) => {
    await page.setViewportSize(viewport);
    await openUsers(page);
    await button(page, "Invite user").focus();
    await page.keyboard.press("Enter");
    await expect(dialog(page)).toBeVisible();
    // Six presses are meant to go past the last control of the sheet, where the focus would escape
    // if it didn't wrap around.
    for (let press = 0; press < 6; press++) {
      await page.keyboard.press("Tab");
      expect(await dialog(page).evaluate((layer) => layer.contains(document.activeElement))).toBe(
        true,
      );
    }
    await page.keyboard.press("Escape");
    await expect(dialog(page)).toHaveCount(0);
    // Closing has to put the focus back where Enter was pressed, or keyboard users would lose
    // their place.
    await expect(button(page, "Invite user")).toBeFocused();
    await expect(page).toHaveURL("/manage-users");
  });
}
