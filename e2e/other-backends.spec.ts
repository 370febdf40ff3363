/*
 * Runs one long journey through the app while the backend answers in its other formats, to show
 * that the app reads them all the same way. It passes through sign-in, library, live translation,
 * interpreters and user management in a single session. A later step therefore relies on the
 * sign-in and the clinic chosen at the start.
 */
import { button } from "./button";
import { expect, type Page, test } from "./fixtures";
import { typeSignIn } from "./signIn";

const tabs = (page: Page) => page.getByRole("navigation");
const phrase = (page: Page, text: string) =>
  page.getByRole("menuitem", { name: text, exact: true });
const result = (page: Page) => page.getByTestId("live-translate-result").last();

// In this zone, a time without a zone would be read as a moment in the past.
test.use({ timezoneId: "Asia/Tokyo" });

test("everything works with a backend that formats all responses differently", async ({
  page,
  control,
}) => {
  // Set before the first request, so that even the refused sign-in is answered in the other
  // format.
  await control.ways("all");
  await typeSignIn(page, "anna@clinic.example", "wrong");
  await expect(page.getByText("That password isn’t right.")).toBeVisible();
  await page.getByRole("textbox", { name: "Password", exact: true }).fill("test1234");
  await page.getByRole("button", { name: "Sign in" }).click();
  await page.getByText("Northside").click();
  await page.getByText("North Ward").click();
  await expect(tabs(page)).toBeVisible();

  await page.goto("/library/content-group-area?contentGroupId=12");
  await phrase(page, "Where does it hurt?").click();
  // The language has to arrive as a complete code, because it ends up in the page's lang
  // attribute.
  await expect(page.getByText("¿Dónde le duele?")).toHaveAttribute("lang", "es-ES");
  await expect(button(page, "Pause")).toBeVisible();
  await expect(page.getByRole("group", { name: "In my chest" })).toBeVisible();

  await page.goto("/library/content-group-playlist?contentGroupId=16");
  await button(page, "Add to your library").click();
  await expect(page.getByText("Added to your library")).toBeVisible();
  await button(page, "Remove from your library").click();
  // Adding and removing are both checked by what the button offers next.
  await expect(button(page, "Add to your library")).toBeVisible();

  await tabs(page).getByRole("button", { name: "Live translate" }).click();
  await page.getByTestId("live-translate-driver").getByText("Type here").click();
  await page.getByRole("textbox").last().fill("Good morning");
  await page.getByTestId("live-translate-submit").last().click();
  // The bracket is left open on purpose: "[es]" and "[es-ES]" both match.
  await expect(result(page)).toContainText("Good morning [es");

  await page.goto("/interpreter-services");
  await page.getByRole("button", { name: /Sign language/ }).click();
  const phone = page.getByRole("button", { name: "+1 202 555 0101" });
  await expect(phone).toBeVisible();
  // After a reload the app starts afresh, and the number has to appear again without another
  // press.
  await page.reload();
  await expect(phone).toBeVisible();

  await page.goto("/manage-users");
  await page.getByRole("button", { name: "Invite user" }).click();
  const email = page.getByRole("dialog").getByRole("textbox");
  await email.fill("new@clinic.example");
  await email.press("Enter");
  await expect(page.getByRole("dialog")).toBeHidden();
  await expect(page.getByText("new@clinic.example")).toBeVisible();
  // At most one for each page load.
  expect((await control.requests("POST", "/api/account/refresh")).length).toBeLessThan(7);
});
