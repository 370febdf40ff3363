/*
 * Checks how addresses, the browser history, the tabs and the side menu stay in step. Most tests
 * enter through open, which loads an address while signed out and signs in on it, and then compare
 * the visible screen with the URL. Sign-out is triggered by dispatching an action to the app's
 * store in the page. The last tests make the loading of a screen's code fail and check that the
 * app recovers.
 */
import { expect, test, type Page } from "./fixtures";

/** Opens an address while signed out, and signs in there. */
async function open(page: Page, address: string, name = "bo@clinic.example") {
  await page.goto(address);
  await signIn(page, name);
}

/**
 * Signing in takes two steps: the password field is filled only after the name has been confirmed
 * with Continue. The function does not navigate, so it also works after a sign-out on the page
 * that is already open.
 */
async function signIn(page: Page, name: string) {
  await page.getByRole("button", { name: "Sign in" }).click();
  await page.getByLabel("Email or username").fill(name);
  await page.getByRole("button", { name: "Continue", exact: true }).click();
  await page.getByRole("textbox", { name: "Password", exact: true }).fill("test1234");
  await page.getByRole("button", { name: "Sign in" }).click();
}

const tab = (page: Page, name: string) =>
  page.getByRole("navigation").getByRole("button", { name, exact: true });
const menuButton = (page: Page) =>
  page.getByRole("button", { name: "Settings", exact: true }).first();
const menu = (page: Page) => page.getByRole("dialog");

test("an address opened while signed out is shown after signing in, and has a way back", async ({
  page,
}) => {
  await open(page, "/interpreter-services");
  await expect(page.getByRole("heading", { name: "Interpreter services" })).toBeVisible();
  await expect(page).toHaveURL("/interpreter-services");

  await page.getByRole("button", { name: "Go back" }).click();
  await expect(tab(page, "Library")).toHaveAttribute("aria-current", "page");
  await expect(page).toHaveURL("/library");
});

test("an address of a phrase waits after signing in until the user's content packages are known", async ({
  page,
  control,
}) => {
  // The answer with the packages is held back for 1.5 seconds, so the address is opened while they
  // are still unknown. The 2 second wait below outlasts that delay, and the second URL check would
  // notice a redirect that comes with the late answer.
  await control.next({ method: "GET", path: "/api/package/public", delayMs: 1500 });
  await open(page, "/whats-new");
  await expect(tab(page, "Phrases")).toHaveAttribute("aria-current", "page");
  await page.waitForTimeout(2000);
  await expect(page).toHaveURL("/whats-new");
  await page.getByRole("button", { name: "Go back" }).first().click();
  await expect(page).toHaveURL("/verified-phrases");
});

test("live translation is available at once to users whose role includes it", async ({ page }) => {
  await open(page, "/live-translate/output", "lea@west.example");
  // The screen adds the language of the turn.
  const address = /\/live-translate\/output(\?|$)/;
  await expect(page).toHaveURL(address);
  await expect(tab(page, "Live translate")).toHaveAttribute("aria-current", "page");
  // The first check could pass just before a redirect. Looking again after half a second shows
  // that the user stays on the screen.
  await page.waitForTimeout(500);
  await expect(page).toHaveURL(address);
});

test("tabs have addresses that the back button and a reload know", async ({ page }) => {
  await open(page, "/");
  await expect(tab(page, "Live translate")).toHaveAttribute("aria-current", "page");
  await tab(page, "Phrases").click();
  await expect(page).toHaveURL("/verified-phrases");
  await tab(page, "Library").click();
  await expect(page).toHaveURL("/library");

  await page.goBack();
  await expect(page).toHaveURL("/verified-phrases");
  await expect(tab(page, "Phrases")).toHaveAttribute("aria-current", "page");

  // This is a full page load, so there is no earlier screen of the app in memory. Go back must
  // still lead to the library, also after the reload.
  await page.goto("/library/target-language");
  await expect(page.getByRole("button", { name: "Go back" })).toBeVisible();
  await page.reload();
  await page.getByRole("button", { name: "Go back" }).click();
  await expect(page).toHaveURL("/library");
  await expect(tab(page, "Library")).toHaveAttribute("aria-current", "page");
});

test("an unknown address leads to the tabs", async ({ page }) => {
  await open(page, "/no/such/page?x=1");
  await expect(page.getByRole("heading", { name: "There’s no page here" })).toBeVisible();
  // The unknown address stays in the address bar with its query instead of being replaced.
  await expect(page).toHaveURL("/no/such/page?x=1");
  await page.getByRole("button", { name: "Home" }).click();
  await expect(tab(page, "Live translate")).toHaveAttribute("aria-current", "page");
});

test("a page without access says so, and an address that looks like another server's opens no page", async ({
  page,
  control,
}) => {
  const errors: Error[] = [];
  // The listener is attached before the first page load, so that errors from any later step are
  // collected for the check at the end.
  page.on("pageerror", (error) => errors.push(error));
  await open(page, "/delete-account", "uma@lmr.example");
  await expect(
    page.getByRole("heading", { name: "You have no access to this page" }),
  ).toBeVisible();
  await page.getByRole("button", { name: "Home" }).click();
  await expect(tab(page, "Live translate")).toBeVisible();
  // With the double slash, the path alone would read as an address on another host if it were
  // resolved as a URL. The app must show its own page for unknown addresses and reduce the path to
  // a single slash.
  await page.goto(`${control.origin}//evil.example/x`);
  await expect(page.getByRole("heading", { name: "There’s no page here" })).toBeVisible();
  await expect(page).toHaveURL("/evil.example/x");
  expect(errors).toEqual([]);
});

test("an address of a phrase shows an explanation to a user without phrases", async ({ page }) => {
  await open(page, "/library/content-group-area?contentGroupId=12", "tom@west.example");
  await expect(page.getByText("There’s no page here")).toBeVisible();
});

test("an address of a deleted playlist says so and leads home", async ({ page }) => {
  await open(page, "/library/playlist?playlistId=9999");
  await expect(page.getByRole("heading", { name: "There’s no page here" })).toBeVisible();
  await page.getByRole("button", { name: "Home" }).click();
  await expect(page).toHaveURL("/library");
});

test("signing out forgets the last screen", async ({ page }) => {
  await open(page, "/interpreter-services");
  await expect(page.getByRole("heading", { name: "Interpreter services" })).toBeVisible();
  await page.evaluate(() => {
    const { store } = globalThis as unknown as { store: { dispatch(action: object): void } };
    store.dispatch({ type: "auth/signOut" });
  });
  await expect(page).toHaveURL("/");
  // The page is not loaded again, so a remembered address would still be in effect. The user must
  // arrive at the tabs and not at the interpreter screen.
  await signIn(page, "bo@clinic.example");
  await expect(tab(page, "Live translate")).toBeVisible();
});

test("the back button never returns to a screen from before signing in or out", async ({
  page,
}) => {
  // This page gives the history an entry from before the app. Going back from the first tab must
  // end here, without passing the sign-in screen, and the same must hold after signing out.
  await page.goto("/pages/about");
  await open(page, "/");
  await tab(page, "Library").click();
  await page.goBack();
  await expect(page).toHaveURL("/live-translate");
  await page.goBack();
  await expect(page).toHaveURL("/pages/about");

  await page.goForward();
  await tab(page, "Library").click();
  await expect(page).toHaveURL("/library");
  await page.evaluate(() => {
    const { store } = globalThis as unknown as { store: { dispatch(action: object): void } };
    store.dispatch({ type: "auth/signOut" });
  });
  await expect(page.getByRole("button", { name: "Sign in" })).toBeVisible();
  await page.goBack();
  await expect(page).toHaveURL("/pages/about");
});

test.describe("side menu", () => {
  test.beforeEach(async ({ page }) => {
    await open(page, "/");
    await menuButton(page).click();
    // The menu must be inside the viewport, not merely present, before a test goes on.
    await expect(menu(page).getByText("Bo Lind")).toBeInViewport();
  });

  test("closes by Escape, by the back button and by a tap outside", async ({ page }) => {
    await page.keyboard.press("Escape");
    await expect(menu(page)).toBeHidden();
    await expect(menuButton(page)).toBeFocused();

    await menuButton(page).click();
    await expect(menu(page)).toBeVisible();
    await page.goBack();
    await expect(menu(page)).toBeHidden();
    await expect(page).toHaveURL("/live-translate");

    await menuButton(page).click();
    await expect(menu(page).getByText("Bo Lind")).toBeInViewport();
    // The point lies beside the panel, so the press lands outside the menu.
    await page.mouse.click(375, 400);
    await expect(menu(page)).toBeHidden();
  });

  test("follows the finger, and closes when released past the middle", async ({ page }) => {
    const panel = page.getByTestId("side-menu");
    // Without a box the result is NaN, which equals no expected position, so the poll keeps trying
    // instead of taking a missing panel for one at 0.
    const left = async () => Math.round((await panel.boundingBox())?.x ?? NaN);
    await expect.poll(left).toBe(0);

    const drag = async (to: number) => {
      await page.mouse.move(300, 600);
      await page.mouse.down();
      // Slowly: a fling would close the menu from any position.
      for (let x = 290; x >= to; x -= 10) {
        await page.mouse.move(x, 600);
        await page.waitForTimeout(60);
      }
    };
    // The pointer goes from 300 to 200, which is 100 pixels to the left. The panel must follow by
    // more than 60, but returns to 0 on release because that is not far enough. The second drag,
    // to 60, covers 240 pixels and closes it.
    await drag(200);
    await expect.poll(left).toBeLessThan(-60);
    await page.mouse.up();
    await expect.poll(left).toBe(0);

    await drag(60);
    await page.mouse.up();
    await expect(panel).toBeHidden();
  });

  test("keeps the keyboard focus inside, and opens a screen", async ({ page }) => {
    for (let press = 0; press < 25; press++) {
      await page.keyboard.press("Tab");
      // Focus is checked after each of the 25 presses, so a single step out of the menu fails the
      // test.
      expect(await menu(page).evaluate((layer) => layer.contains(document.activeElement))).toBe(
        true,
      );
    }
    await menu(page).getByRole("button", { name: "Interpreters" }).click();
    await expect(page.getByRole("heading", { name: "Interpreter services" })).toBeVisible();
    await expect(menu(page)).toBeHidden();
    // Going back from the screen must lead to the tab, without a stop at a history entry for the
    // closed menu.
    await page.goBack();
    await expect(page).toHaveURL("/live-translate");
  });
});

test("a page that is older than the server's files says so, and the next try loads the new one", async ({
  page,
}) => {
  await open(page, "/");
  const code = "**/InterpreterServices-*.js";
  await page.route(code, (route) => route.fulfill({ status: 404 }));
  await menuButton(page).click();
  await menu(page).getByRole("button", { name: "Interpreters" }).click();
  await expect(page.getByRole("alert")).toContainText("Check your internet connection");

  // The code file stays missing until the page itself is requested again. Try again can therefore
  // succeed only by reloading the page; merely repeating the import would get the 404 again. The
  // listener has to be in place before the press.
  page.on("request", (request) => {
    if (request.isNavigationRequest()) void page.unroute(code);
  });
  await page.getByRole("button", { name: "Try again" }).click();
  await expect(page.getByRole("heading", { name: "Interpreter services" })).toBeVisible();
});

test("a screen that failed to load opens at the next try, once the network is back", async ({
  page,
}) => {
  await open(page, "/library");
  const code = "**/TargetLanguageSelector-*.js";
  await page.route(code, (route) => route.abort());
  const languages = page.getByRole("button", { name: "Choose patient language" });
  await languages.click();
  await page.getByRole("alert").waitFor();
  await page.goBack();
  // Unlike the test above, nothing here reloads the page. The same button must request the code
  // again after the aborted attempt, so the failure may not be remembered.
  await page.unroute(code);
  await languages.click();
  await expect(page.getByTestId("language-option-es-ES").first()).toBeVisible();
});
