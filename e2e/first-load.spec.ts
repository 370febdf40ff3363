import { expect, test } from "./fixtures";

test("the first screen needs less than 600 kB of code", async ({ page }) => {
  const html = await (await page.request.get("/")).text();
  let bytes = 0;
  page.on("requestfinished", async (request) => {
    if (request.resourceType() === "script") bytes += (await request.sizes()).responseBodySize;
  });
  // What the page doesn't name itself is for later screens, and must not be missed.
  await page.route("**/*.js", (route) => {
    const { pathname } = new URL(route.request().url());
    return html.includes(`src="${pathname}"`) ? route.continue() : route.abort();
  });
  await page.goto("/");
  await expect(page.getByRole("button", { name: "Sign in" })).toBeVisible();
  await expect(page.locator("#splash")).toHaveCount(0);
  expect(bytes).toBeGreaterThan(100_000);
  expect(bytes).toBeLessThan(600_000);
});
