/*
 * Guards what a page load brings in: the size of the scripts, their independence from later code,
 * and the refusal of injected code. Blocking starts before the load under test.
 */
import type { Page } from "@playwright/test";
import { expect, test } from "./fixtures";
import { signIn } from "./signIn";

/** Blocks all scripts that the page itself doesn't name: the first screen must not need them. */
async function allowFirstLoadOnly(page: Page) {
  const html = await (await page.request.get("/")).text();
  await page.route("**/*.js", (route) => {
    const { pathname } = new URL(route.request().url());
    // A script passes if the HTML has its path in a src attribute; others are aborted, as they
    // would be on a broken connection.
    return html.includes(`src="${pathname}"`) ? route.continue() : route.abort();
  });
}

test("the first screen needs less than 550 kB of code", async ({ page }) => {
  let bytes = 0;
  page.on("requestfinished", async (request) => {
    // Counts the body as transferred, so compression reduces the number.
    if (request.resourceType() === "script") bytes += (await request.sizes()).responseBodySize;
  });
  await allowFirstLoadOnly(page);
  await page.goto("/");
  await expect(page.getByRole("button", { name: "Sign in" })).toBeVisible();
  await expect(page.locator("#splash")).toHaveCount(0);
  // The lower limit catches a count that missed the scripts and would pass as zero.
  expect(bytes).toBeGreaterThan(100_000);
  expect(bytes).toBeLessThan(550_000);
});

test("a returning user can translate before any other code is loaded", async ({ page }) => {
  await signIn(page, "bo@clinic.example");
  await expect(page.getByTestId("microphone-driver")).toBeVisible();
  // Blocks after the first visit, so signing in may still load further code.
  await allowFirstLoadOnly(page);
  await page.goto("/");
  await expect(page.getByTestId("microphone-driver")).toBeVisible();
});

test("injected code doesn't run", async ({ browser, baseURL }) => {
  // A page of its own stays outside the context fixture, which would fail the test for the
  // refusals expected here.
  const page = await browser.newPage({ baseURL });
  await page.goto("/");
  const ran = await page.evaluate(async () => {
    const found: string[] = [];
    Object.assign(window, { found });
    const script = document.createElement("script");
    script.textContent = "found.push('script')";
    document.body.append(script);
    const picture = `<img src="/none" onerror="found.push('handler')">`;
    document.body.insertAdjacentHTML("beforeend", picture);
    await new Promise((resolve) => setTimeout(resolve, 500));
    return found;
  });
  expect(ran).toEqual([]);
  await page.close();
});
