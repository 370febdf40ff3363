import { expect, test } from "./fixtures";
import { signIn } from "./signIn";

test.use({ build: "phone" });

test("the back key leads from a translation to its text field", async ({ page }) => {
  const submit = async (text: string) => {
    await page.getByRole("textbox").last().fill(text);
    await page.getByTestId("live-translate-submit").last().click();
    await expect(page.getByTestId("live-translate-result").last()).toContainText(`${text} [es`);
  };
  await signIn(page, "bo@clinic.example");
  await page.getByRole("navigation").getByRole("button", { name: "Live translate" }).click();
  await page.getByText("Type here").click();
  await submit("Take a deep breath.");
  await page.keyboard.press("Escape");
  await expect(page.getByRole("textbox")).toHaveValue("Take a deep breath.");
  await expect(page.getByTestId("live-translate-result")).toHaveCount(0);
  await submit("Take a very deep breath.");
  await page.getByRole("button", { name: "Done" }).click();
  await expect(page.getByText("Type here")).toBeVisible();
});
