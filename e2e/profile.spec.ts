/*
 * Walks a signed-in user through the profile page in a real browser: completing details, switching
 * marketing e-mails, signing out, and using a shared account. Faults are queued with control.next
 * just before the action that should meet them, and control.requests then tells what the page
 * really sent. So each check on the screen can be paired with one on the requests, and the order
 * of queueing, acting and counting matters.
 */
import { button } from "./button";
import { expect, type Page, test } from "./fixtures";
import { signIn } from "./signIn";

/** Opens the profile through the badge in the side menu. */
async function openProfile(page: Page, name: string) {
  await signIn(page, name);
  await button(page, "Settings").first().click();
  await page.getByRole("dialog").getByRole("button", { name: "Your profile" }).click();
  await expect(page.getByRole("heading", { name: "Your profile" })).toBeVisible();
}

test("the profile is completed, despite a refusal and a lost response", async ({
  page,
  control,
}) => {
  await openProfile(page, "pat@mail.example");
  await button(page, "Complete your profile").click();
  const save = button(page, "Save");
  // The field keeps the spaces as typed, even after two attempts to save; only the request body
  // has them trimmed, so " Pat " is sent as "Pat".
  await page.getByLabel("First name").fill(" Pat ");
  await page.keyboard.press("Enter");
  await page.keyboard.type("  ");
  await page.getByLabel("Organization").fill("Harbour practice ");
  await expect(save).toBeDisabled();
  await page.getByLabel("Last name").fill("O’Neill-Årud");

  await control.next({ method: "PUT", path: "/api/User/info", status: 500 });
  await save.click();
  await expect(page.getByRole("alert")).toHaveText(/^That didn’t work/);
  // Saved this time, but the user record can't be reloaded.
  await control.next({ method: "GET", path: "/api/User/info", status: 500 });
  await save.click();
  // The alert from the first attempt has the same text as the one expected now. Waiting for the
  // second PUT makes sure that this attempt has at least been sent before the alert is checked.
  await expect.poll(async () => (await control.requests("PUT", "/api/User/info")).length).toBe(2);
  await expect(page.getByRole("alert")).toHaveText(/^That didn’t work/);
  await expect(page.getByLabel("First name")).toHaveValue(" Pat ");
  await page.getByLabel("Organization").press("Enter");

  await expect(page.getByText("Your profile has been saved")).toBeVisible();
  await expect(page).toHaveURL("/profile");
  await expect(button(page, "Change password")).toBeVisible();
  await expect(button(page, "Complete your profile")).toHaveCount(0);
  const sent = await control.requests("PUT", "/api/User/info");
  expect(sent).toHaveLength(3);
  // Index 2 is the save by Enter in the organization field, after the refused PUT and the one
  // whose reload failed.
  expect(sent[2]?.body).toEqual({
    firstname: "Pat",
    lastname: "O’Neill-Årud",
    organization: "Harbour practice",
  });
});

test("the switch for marketing e-mails shows the backend's value", async ({ page, control }) => {
  const consent = "/api/account/email-marketing-consent";
  await openProfile(page, "pat@mail.example");
  const mails = page.getByRole("switch", { name: "Emails with tips and news" });
  await expect(mails).not.toBeChecked();

  // The delay keeps the first change pending for half a second, so that the second press of Space
  // falls into that time. The switch shows the new value before the answer, and goes back once the
  // 500 arrives.
  await control.next({ path: consent, status: 500, delayMs: 500 });
  await mails.press("Space");
  await expect(mails).toBeChecked();
  await mails.press("Space");
  await expect(page.getByText("Something went wrong. Please try again.")).toBeVisible();
  await expect(mails).not.toBeChecked();
  await expect(mails).toBeFocused();

  await mails.click();
  await expect(mails).toBeEnabled();
  await expect(mails).toBeChecked();
  const sent = await control.requests("PUT", consent);
  // Three activations led to two requests: the press during the pending change sent nothing.
  expect(sent.map(({ status }) => status)).toEqual([500, 204]);
  expect(sent[1]?.body).toEqual({ decision: "granted", locale: "en-US", country: "US" });
  await page.reload();
  await expect(mails).toBeChecked();
});

test("signing out leads to the landing screen and lasts", async ({ page }) => {
  await openProfile(page, "bo@clinic.example");
  await button(page, "Sign out").click();
  await expect(page.getByText("You are signed out.")).toBeVisible();
  await expect(button(page, "Create free account")).toBeVisible();
  // Loading the page anew drops everything held in memory, so a session that survived in storage
  // would show up here.
  await page.goto("/profile");
  await expect(button(page, "Create free account")).toBeVisible();
});

test("a clinic’s shared account has no details to fill in, and its password can't be changed here", async ({
  page,
}) => {
  // The visit starts signed out on the edit page, yet ends on the plain profile after the sign-in.
  await page.goto("/profile/edit");
  await button(page, "Sign in").click();
  await page.getByLabel("Email or username").fill("North Ward");
  await button(page, "Continue").click();
  await page.getByRole("textbox", { name: "Password", exact: true }).fill("test1234");
  await button(page, "Sign in").click();
  await expect(page).toHaveURL("/profile");
  await expect(page.getByText("North Ward")).toBeVisible();
  await expect(page.getByRole("switch")).toHaveCount(0);
  await page.goto("/change-password");
  await expect(page).toHaveURL("/profile");
});
