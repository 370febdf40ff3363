import { button } from "./button";
import { type Control, expect, type Page, test } from "./fixtures";
import { signIn, typeSignIn } from "./signIn";

const PASSWORD = "test1234";

async function logInAgain(page: Page, password: string) {
  await page.getByRole("textbox", { name: "Password", exact: true }).fill(password);
  await page.keyboard.press("Enter");
}

const tabs = (page: Page) => page.getByText("Library", { exact: true });
const cell = (page: Page, place: number) => page.getByLabel(`Verify your email, ${place}/6`);

/** Opens a screen of the signed-in app by its address. */
async function open(page: Page, email: string, address: string) {
  await signIn(page, email);
  await expect(tabs(page)).toBeVisible();
  await page.goto(address);
}

/** Types the mailed code. The sixth digit submits it. */
async function enterCode(page: Page, control: Control, email: string) {
  await expect(cell(page, 1)).toBeFocused();
  await page.keyboard.type(await control.code(email));
}

const bodies = async (control: Control, method: string, path: string) =>
  (await control.requests(method, path)).map(({ body }) => body);

test("an address is confirmed with the mailed code", async ({ page, control }) => {
  const email = "ulf@mail.example";
  await control.next({ path: "/api/account/verification-code", status: 500 });
  await open(page, email, "/profile/verify-email");
  await expect(page.getByText("Something went wrong. Please try again.")).toBeVisible();
  await button(page, "Try again").click();

  await expect(cell(page, 1)).toBeFocused();
  await page.keyboard.type("12x34-56");
  await expect(page.getByText("This code isn’t right. Check it and try again.")).toBeVisible();
  await expect(cell(page, 6)).toHaveAttribute("placeholder", "6");

  // A new code can be requested after the countdown. Pasted into the first cell, it is submitted by the button.
  await expect(page.getByRole("button", { name: /^Send again \(\d+s\)$/ })).toBeDisabled();
  await cell(page, 1).fill(await control.code(email));
  await expect(cell(page, 6)).toBeFocused();
  await control.next({ path: "/api/account/verification-code/verify", delayMs: 400 });
  // The address is confirmed and the code used up, but the user record can't be reloaded at once.
  await control.next({ path: "/api/User/info", status: 500 });
  await page.keyboard.press("Enter");
  await button(page, "Continue").click({ force: true });
  await page.getByRole("alertdialog").getByRole("button").click();
  await button(page, "Continue").click();

  await expect(page.getByText("Your email address is verified")).toBeVisible();
  expect(await control.requests("POST", "/api/account/verification-code/verify")).toHaveLength(2);
  expect(await bodies(control, "POST", "/api/account/confirm-email")).toEqual([
    { email, verificationCode: await codeOf(control, "/api/account/verification-code/verify") },
  ]);
});

async function codeOf(control: Control, path: string) {
  const last = (await bodies(control, "POST", path)).at(-1) as { code: string };
  return last.code;
}

test("a forgotten password is replaced, and the new one signs in", async ({ page, control }) => {
  const email = "bo@clinic.example";
  await page.goto("/");
  await button(page, "Sign in").click();
  await page.getByLabel("Email or username").fill("  Bo@Clinic.example ");
  await button(page, "Continue").click();
  await page.getByText("Forgot your password?").click();

  const address = page.getByRole("textbox", { name: "Email", exact: true });
  await expect(address).toHaveValue(email);
  await address.fill("bo");
  await button(page, "Continue").click();
  await expect(page.getByText(/^Enter a valid email address/)).toBeVisible();
  await address.fill("BO@clinic.example");
  await page.keyboard.press("Enter");
  await enterCode(page, control, email);

  const first = page.getByRole("textbox", { name: "New password", exact: true });
  const second = page.getByRole("textbox", { name: "Repeat new password" });
  await first.fill("aaaabbbb");
  await second.fill("aaaabbbb");
  await button(page, "Reset password").click();
  await expect(page.getByText(/at least 4 different characters/)).toBeVisible();
  await first.fill(" new secret ");
  await second.fill(" new secret");
  await page.keyboard.press("Enter");
  await expect(page.getByText("The passwords don’t match.")).toBeVisible();
  expect(await control.requests("POST", "/api/account/password-reset/app")).toHaveLength(0);

  // The code expires while the user types. The typed password must survive the way back to a new code.
  await second.fill(" new secret ");
  await fetch(`${control.origin}/_control/codes?email=${email}`, { method: "DELETE" });
  await page.keyboard.press("Enter");
  await expect(page.getByText(/^This code has expired/)).toBeVisible();
  await button(page, "Send again").click();
  await enterCode(page, control, email);
  await expect(first).toHaveValue(" new secret ");
  await button(page, "Reset password").click();
  await expect(page.getByText("Your password has been changed")).toBeVisible();

  await button(page, "Sign in").click();
  await expect(page.getByLabel("Email or username")).toHaveValue(email);
  await button(page, "Continue").click();
  await logInAgain(page, " new secret ");
  await expect(tabs(page)).toBeVisible();
});

test("a user without a password creates one", async ({ page, control }) => {
  const email = "bo@clinic.example";
  await open(page, email, "/create-password");
  await control.patch("users", "u2", { password: null });
  await button(page, "Continue").click();
  await enterCode(page, control, email);
  await page.getByRole("textbox", { name: "New password", exact: true }).fill("secret word");
  await page.getByRole("textbox", { name: "Repeat new password" }).fill("secret word");
  // The password is set even if the user record can't be reloaded.
  await control.next({ path: "/api/User/info", status: 500 });
  await button(page, "Continue").click();
  await expect(page.getByText("Your password has been created")).toBeVisible();
  await button(page, "Go back").last().click();
  await expect(tabs(page)).toBeVisible();
  const [sent] = await bodies(control, "POST", "/api/account/password-reset/app");
  expect(sent).toMatchObject({ email, password: "secret word" });
});

test("a password is changed by a user who knows the old one", async ({ page, control }) => {
  await open(page, "bo@clinic.example", "/change-password");
  const current = page.getByRole("textbox", { name: "Current password" });
  await current.fill("wrong one");
  await page.getByRole("textbox", { name: "New password", exact: true }).fill("secret word");
  await expect(button(page, "Change password")).toBeDisabled();
  await page.getByRole("textbox", { name: "Repeat new password" }).fill("secret word");
  await button(page, "Change password").click();
  await expect(page.getByText("Your current password isn’t right. Try again.")).toBeVisible();

  await current.fill(PASSWORD);
  await expect(page.getByText("Your current password isn’t right. Try again.")).toBeHidden();
  // The change is saved, but the response gets lost.
  const once = { times: 1 };
  await page.route(
    "**/api/account/changePassword",
    (route) => route.fetch().then(() => route.abort()),
    once,
  );
  await button(page, "Change password").click();
  await expect(page.getByRole("alert")).toHaveText(/^That didn’t work/);
  await expect(current).toHaveValue(PASSWORD);
  await button(page, "Change password").dblclick();
  await expect(page.getByText("Your password has been changed")).toBeVisible();
  await expect(current).not.toBeEditable();
  await expect(button(page, "Change password")).toHaveCount(0);
  const sent = await control.requests("POST", "/api/account/changePassword");
  // Refused, saved, refused for the outdated password, and confirmed with the new one. Nothing is sent twice: too
  // many wrong passwords can lock an account.
  expect(sent.map(({ status }) => status)).toEqual([401, 204, 401, 204]);
});

test.describe("the setup of a new account", () => {
  for (const [answer, decision] of [
    ["Yes, keep me posted", "granted"],
    ["Not now", "denied"],
  ] as const) {
    test(`ends after consent is ${decision}, through a failure`, async ({ page, control }) => {
      await control.next({ path: "/api/account/email-marketing-consent", status: 500 });
      await control.next({ path: "/api/account/setup-completed", status: 500 });
      await signIn(page, "nils@mail.example");
      await button(page, answer).click();
      await expect(page.getByRole("alert")).toHaveText(/^That didn’t work/);
      await expect(tabs(page)).toHaveCount(0);
      await button(page, answer).click();
      await button(page, "Try again").dblclick();
      await expect(tabs(page)).toBeVisible();

      const sent = await control.requests("PUT", "/api/account/email-marketing-consent");
      expect(sent.map(({ status }) => status)).toEqual([500, 204]);
      expect(sent[1]?.body).toEqual({ decision, locale: "en-US", country: "US" });
      const finished = await control.requests("POST", "/api/account/setup-completed");
      expect(finished.map(({ status }) => status)).toEqual([500, 204]);
    });
  }

  test("can be postponed while it can't be saved", async ({ page, control }) => {
    await control.next({ path: "/api/account/email-marketing-consent", status: 500, times: 9 });
    await signIn(page, "nils@mail.example");
    await button(page, "Not now").click();
    await button(page, "Continue").click();
    await expect(tabs(page)).toBeVisible();
    await page.reload();
    await expect(button(page, "Yes, keep me posted")).toBeVisible();
  });

  test("ends automatically if consent was given before", async ({ page, control }) => {
    await signIn(page, "nora@mail.example");
    await expect(tabs(page)).toBeVisible();
    expect(await control.requests("POST", "/api/account/setup-completed")).toHaveLength(1);
    expect(await control.requests("PUT", "/api/account/email-marketing-consent")).toHaveLength(0);
  });
});

test("an account is deleted once, for good", async ({ page, control }) => {
  const email = "bo@clinic.example";
  await open(page, email, "/delete-account");
  await button(page, "Continue").click();
  await enterCode(page, control, email);
  const code = await control.code(email);

  // Two simultaneous presses open one confirmation.
  await button(page, "Delete account").evaluate((pressed: HTMLElement) => {
    pressed.click();
    pressed.click();
  });
  await button(page, "Cancel").click();
  await expect(page.getByRole("dialog")).toHaveCount(0);
  await button(page, "Delete account").click();
  await control.next({ method: "DELETE", path: "/api/account", delayMs: 500 });
  await button(page, "Delete").dblclick();
  await expect(page.getByText("Your account has been deleted")).toBeVisible();
  await expect(button(page, "Create free account")).toBeVisible();
  expect(await bodies(control, "DELETE", "/api/account")).toEqual([code]);

  await typeSignIn(page, email);
  await expect(page.getByText(/^We couldn’t find this account/)).toBeVisible();
});

test("a deletion whose response got lost counts as done", async ({ page, control }) => {
  const email = "bo@clinic.example";
  await open(page, email, "/delete-account");
  await button(page, "Continue").click();
  await enterCode(page, control, email);
  await page.route("**/api/account", (route) => route.fetch().then(() => route.abort()), {
    times: 1,
  });
  for (const outcome of ["That didn’t work", "Your account has been deleted"]) {
    await button(page, "Delete account").click();
    await button(page, "Delete").click();
    await expect(page.getByText(outcome)).toBeVisible();
    await expect(page.getByRole("dialog")).toHaveCount(0);
  }
});

test("a user with more than the right to use the app can't delete the account here", async ({
  page,
}) => {
  await open(page, "uma@lmr.example", "/delete-account");
  await expect(button(page, "Go back")).toBeVisible();
  await expect(button(page, "Continue")).toHaveCount(0);
});
