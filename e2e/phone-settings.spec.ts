/*
 * Checks in the phone build that sharing the app in a browser without a share sheet puts a
 * sentence with the home address on the clipboard, which the test may read thanks to the granted
 * permissions.
 */
import { expect, test } from "./fixtures";
import { openSettings } from "./openSettings";
import { signIn } from "./signIn";

test.use({ build: "phone", permissions: ["clipboard-read", "clipboard-write"] });

test("the phone app shares its address", async ({ page }) => {
  await signIn(page, "bo@clinic.example");
  await openSettings(page);
  await page.getByText("Share the app").click();
  // This browser has no share sheet.
  await expect(page.getByText("Copied to the clipboard")).toBeVisible();
  expect(await page.evaluate(() => navigator.clipboard.readText())).toMatch(
    /^Lumaro helps you talk .*: http:\/\/localhost:\d+\/pages\/home$/,
  );
});
