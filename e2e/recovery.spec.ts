/*
 * Puts the app through expired tokens, failing or silent endpoints, a wrong clock and an isolated
 * sign-in window, and checks that the user can carry on. Faults come from two places: control
 * makes the backend itself answer badly, while page.route stops requests in the browser before
 * they reach it. Most tests sign in first and break something afterwards, because the saved
 * session and data are what the app has to fall back on. The navigation bar serves as the sign
 * that a user is in the app.
 */
import type { Page } from "@playwright/test";
import { expect, test } from "./fixtures";
import { signIn, typeSignIn } from "./signIn";
import { savedTexts } from "./storedSession";

// Users in the app while the backend fails, doesn't respond, or refuses for the wrong reason.

const tabs = (page: Page) => page.getByRole("navigation");
const heading = (page: Page, name: string) =>
  page.getByRole("heading", { name, exact: true }).first();

test("a returning user stays signed in while the backend fails, with all saved data", async ({
  page,
  control,
}) => {
  await signIn(page, "bo@clinic.example");
  await expect(tabs(page)).toBeVisible();
  // Lists the storage keys of saved translations. It is polled after the sign-in, since the
  // navigation can show before they are written, and read once more at the end to prove that the
  // failures didn't clear them.
  const phrases = async () =>
    Object.keys(await savedTexts(page)).filter((key) => key.includes("entities.translations/"));
  await expect.poll(phrases).not.toEqual([]);

  await control.tokens({ expireAccess: true });
  // With the access token expired, the reload needs a refresh, which is refused three times, and
  // the user info fails twice on top. A 503 or 500 says nothing about whether the session is
  // valid, so neither may sign the user out.
  await control.next({ path: "/api/account/refresh", status: 503, times: 3 });
  await control.next({ path: "/api/User/info", status: 500, times: 2 });
  await page.reload();
  await expect(tabs(page)).toBeVisible();
  const userInfo = () => control.requests("GET", "/api/User/info");
  // Looks at the latest user info request only; without one the status is undefined and polling
  // goes on. The long timeout leaves room for the app to repeat its attempts.
  await expect.poll(async () => (await userInfo()).at(-1)?.status, { timeout: 20_000 }).toBe(200);
  await expect(tabs(page)).toBeVisible();
  expect(await phrases()).not.toEqual([]);
});

test("a failed check isn't shown as a sign-out, and can be repeated", async ({ page, control }) => {
  await control.next({ path: "/api/User/info", status: 500, times: 4 });
  await typeSignIn(page, "bo@clinic.example");
  await expect(page.getByText("Something went wrong. Please try again.")).toBeVisible();
  // One more press is enough: the test fills in nothing again after the failed check.
  await page.getByRole("button", { name: "Sign in" }).click();
  await expect(tabs(page)).toBeVisible();
});

test("without any response from the backend, the data on the device can be used", async ({
  page,
}) => {
  await signIn(page, "bo@clinic.example");
  await tabs(page).getByRole("button", { name: "Library" }).click();
  await expect(page.getByText("Ward list")).toBeVisible();
  // Gives the app time to finish storing its data before the backend falls silent.
  await page.waitForTimeout(1500);
  // A handler that neither fulfils, continues nor aborts leaves the request pending forever. The
  // app gets no error to react to, which is harder to notice than a refusal. The goto that follows
  // starts the app afresh under these conditions.
  await page.route("**/api/**", () => {});
  await page.goto("/library");
  await page.getByText("Ward list").click({ timeout: 10_000 });
  await expect(page.getByRole("menuitem", { name: "Where does it hurt?" })).toBeVisible();
});

test("phrases are shown even if the content packages can't be fetched", async ({ page }) => {
  // Only these two paths hang; sign-in and the other requests still work.
  for (const path of ["package/public", "user/settings"])
    await page.route(`**/api/${path}*`, () => {});
  await typeSignIn(page, "bo@clinic.example");
  await tabs(page).getByRole("button", { name: "Library" }).click();
  await expect(page.getByText("Ward list")).toBeVisible();
  await tabs(page).getByRole("button", { name: "Phrases" }).click();
  await expect(page.getByText("Selected collections")).toBeVisible({ timeout: 10_000 });
});

test("a clock that is two hours slow breaks neither the session nor a changed password", async ({
  page,
  control,
}) => {
  // Installed before the first page is opened, so the session is received under the slow clock
  // too. Date.now() here is the test's own time, and 2 * 3,600,000 ms puts the page 7,200,000 ms
  // behind it.
  await page.clock.install({ time: Date.now() - 2 * 3_600_000 });
  await signIn(page, "bo@clinic.example");
  await expect(tabs(page)).toBeVisible();
  await page.goto("/change-password");
  // Expired just before the form is sent, so the password change has to get past an expired token
  // while the page's clock is wrong.
  await control.tokens({ expireAccess: true });
  await page.getByRole("textbox", { name: "Current password" }).fill("test1234");
  await page.getByRole("textbox", { name: "New password", exact: true }).fill("better pass");
  await page.getByRole("textbox", { name: "Repeat new password" }).fill("better pass");
  await page.getByRole("button", { name: "Change password" }).click();
  await expect(page.getByText("Your password has been changed")).toBeVisible();
});

test("an organization that couldn't be fetched is asked for later, without interrupting the user", async ({
  page,
}) => {
  const path = "**/api/user/organizations?*";
  await page.route(path, (route) => route.fulfill({ status: 503 }));
  await signIn(page, "anna@clinic.example");
  await expect(tabs(page)).toBeVisible();
  await page.getByRole("button", { name: "Settings", exact: true }).first().click();
  await page.getByRole("dialog").getByRole("button", { name: "Settings" }).click();
  await expect(heading(page, "Settings")).toBeVisible();
  // The wait is set up before the route is removed; otherwise a quick answer could pass unseen.
  const known = page.waitForResponse((answer) => answer.url().includes("/organizations?"));
  await page.unroute(path);
  expect((await known).status()).toBe(200);
  // Half a second in which the app could wrongly replace the settings with the organization
  // choice. That choice may only appear once the user goes back.
  await page.waitForTimeout(500);
  await expect(heading(page, "Settings")).toBeVisible();
  await page.goBack();
  await expect(heading(page, "Choose organization")).toBeVisible();
  await page.getByText("Anna Berg").click();
  await expect(tabs(page)).toBeVisible();
});

test("a sign-in works even if the provider's page is isolated from the app's window", async ({
  page,
  control,
}) => {
  // This header cuts the link between the provider's window and the one that opened it, so the app
  // sees the window as closed although the user is still in it.
  const headers = { "Cross-Origin-Opener-Policy": "same-origin" };
  await control.next({ method: "GET", path: "/oidc/authorize", headers });
  await page.goto("/");
  await page.getByRole("button", { name: "Sign in" }).click();
  // Waiting starts before the click, as the new window could otherwise open before anyone listens.
  const opening = page.context().waitForEvent("page");
  await page.getByRole("button", { name: "Continue with Google" }).click();
  const provider = await opening;
  await provider.locator("input[name=email]").fill("bo@clinic.example");
  // Longer than the app waits after a window that looks closed.
  await page.waitForTimeout(2000);
  await provider.getByRole("button", { name: "Allow" }).click();
  await expect(tabs(page)).toBeVisible();
});

test("signing out leaves no credentials by the time the landing screen shows", async ({ page }) => {
  await signIn(page, "bo@clinic.example");
  await expect(tabs(page)).toBeVisible();
  await page.goto("/settings");
  // Reads the storage at the moment when the landing screen is rendered.
  await page.evaluate(() => {
    // Opened ahead of the sign-out, so that no time is lost on opening the database when the
    // landing screen appears. The observer lives in this document, so the test relies on the
    // sign-out not loading a new one.
    const database = new Promise<IDBDatabase>((resolve) => {
      const opening = indexedDB.open("lumaro");
      opening.onsuccess = () => resolve(opening.result);
    });
    void database.then((db) => {
      new MutationObserver((_, observer) => {
        if (!document.body.textContent?.includes("Create free account")) return;
        observer.disconnect();
        // This read transaction doesn't see deletions that are requested after it. A token removed
        // only after the screen has appeared would therefore still be among the keys.
        const keys = db.transaction("texts").objectStore("texts").getAllKeys();
        keys.onsuccess = () => Object.assign(window, { storedKeys: keys.result.map(String) });
      }).observe(document.body, { childList: true, subtree: true });
    });
  });
  await page.getByRole("button", { name: "Sign out" }).click();
  // The evaluate call above returns before the keys are read, so the result is left on window and
  // awaited here.
  await page.waitForFunction(() => "storedKeys" in window);
  const keys = await page.evaluate(
    () => (window as unknown as { storedKeys: string[] }).storedKeys,
  );
  expect(keys.filter((key) => /token|roles/i.test(key))).toEqual([]);
});
