import { expect, test } from "./fixtures";

test("the first screen loads less than 600 kB of code", async ({ page }) => {
  let bytes = 0;
  page.on("response", async (response) => {
    // What is fetched ahead for later screens comes when the browser has nothing else to do.
    if (response.request().resourceType() === "script") bytes += (await response.request().sizes()).responseBodySize;
  });
  await page.goto("/");
  await expect(page.getByRole("button", { name: "Log in" })).toBeVisible();
  expect(bytes).toBeGreaterThan(100_000);
  expect(bytes).toBeLessThan(600_000);
});
