/*
 * Checks how users get from signing in to an organization and a clinic, and what they can do there
 * with invitations, colleagues and interpreter services. The tests act through the page, while
 * control prepares answers, changes stored records and lists the requests that reached the
 * backend. A prepared answer has to be set before the step that sends its request. Seeing the
 * navigation means that the user has got into the app.
 */
import type { Page } from "@playwright/test";
import { expect, test } from "./fixtures";
import { signIn } from "./signIn";

/**
 * page.goto loads the app anew, so tests wait for this first where a sign-in or a choice must have
 * been completed.
 */
const tabs = (page: Page) => page.getByRole("navigation");
const heading = (page: Page, name: string) =>
  page.getByRole("heading", { name, exact: true }).first();

test("the user chooses organization and clinic, and changes them later", async ({
  page,
  control,
}) => {
  await signIn(page, "anna@clinic.example");
  await expect(heading(page, "Choose organization")).toBeVisible();
  // With force, Playwright presses even an entry that it considers disabled. The unchanged heading
  // then shows that the press chose nothing.
  await page.getByText("Closed", { exact: true }).click({ force: true });
  await expect(heading(page, "Choose organization")).toBeVisible();
  // Neither the leading space nor the capitals may matter: " NORTH" has to find Northside and
  // filter out Anna Berg.
  await page.getByPlaceholder("Search organizations").fill(" NORTH");
  await expect(page.getByText("Anna Berg")).toBeHidden();
  await page.getByText("Northside").click();

  await expect(heading(page, "Choose clinic")).toBeVisible();
  await page.getByRole("button", { name: "Previous" }).click();
  await page.getByText("Northside").click();
  await page.getByText("South Ward").click();
  await expect(tabs(page)).toBeVisible();

  // The same choice again, now by address and with the other clinic. The user list further down
  // must name the new clinic, not South Ward.
  await page.goto("/select-organization");
  await page.getByText("Northside").click();
  await page.getByText("North Ward").click();
  await expect(tabs(page)).toBeVisible();
  await page.goto("/manage-users");
  await expect(page.getByText("North Ward")).toBeVisible();
  // Choosing twice must not load the users. The one request comes from opening the list.
  expect(await control.requests("GET", "/api/organization/1/users")).toHaveLength(1);
});

test("a double press counts as one choice", async ({ page }) => {
  const place = (name: string) => page.getByRole("menuitem", { name });
  await signIn(page, "anna@clinic.example");
  // There and back once, so that the list of clinics opens without loading.
  await place("Northside").click();
  await expect(place("North Ward")).toBeVisible();
  await page.getByRole("button", { name: "Previous" }).click();
  // The clinics open at once here, so a second press that got through would land on a clinic and
  // skip the heading expected next.
  await place("Northside").dblclick();
  await expect(heading(page, "Choose clinic")).toBeVisible();
  await place("South Ward").click();

  await page.goto("/profile");
  await page.getByRole("button", { name: /Change clinic/ }).click();
  // The address and the button's text together show that the second press neither opened something
  // on the profile nor changed the choice.
  await place("North Ward").dblclick();
  await expect(page.getByRole("button", { name: /Change clinic/ })).toContainText("North Ward");
  await expect(page).toHaveURL("/profile");
});

test("shows no interpreters of the former organization", async ({ page, control }) => {
  const openInterpreters = async () => {
    await page.getByRole("button", { name: "Settings", exact: true }).first().click();
    await page.getByRole("dialog").getByRole("button", { name: "Interpreters" }).click();
    await expect(heading(page, "Interpreter services")).toBeVisible();
  };
  await signIn(page, "anna@clinic.example");
  await page.getByText("Northside").click();
  await page.getByText("North Ward").click();
  await openInterpreters();
  await expect(page.getByText("Planned interpreting")).toBeVisible();

  await page.goto("/profile");
  // Holding the answers for organization 2 back for 3 seconds leaves time to look at the screen
  // before its own list arrives. Four are delayed, so that other requests for the organization
  // don't use up the rule.
  await control.next({ path: "/api/organization/2/*", times: 4, delayMs: 3000 });
  await page.getByRole("button", { name: /Change organization/ }).click();
  await page.getByRole("menuitem", { name: "Anna Berg" }).click();
  await page.getByRole("button", { name: "Go back" }).first().click();
  await openInterpreters();
  // The progress bar must be seen first. It proves that the new list is still loading when the
  // next line looks for the old entry.
  await expect(page.getByRole("progressbar")).toBeVisible();
  await expect(page.getByText("Planned interpreting")).toHaveCount(0);
});

test("explains why an organization is gone, and asks for another one", async ({
  page,
  control,
}) => {
  await signIn(page, "anna@clinic.example");
  await page.getByText("Northside").click();
  await page.getByText("North Ward").click();
  await expect(tabs(page)).toBeVisible();
  // The organization is switched off while the user is inside it. The reload makes the app load it
  // again and find out.
  await control.patch("organizations", 1, { isDeactivated: true });
  await page.reload();
  await expect(page.getByRole("alertdialog")).toContainText("deactivated");
  await page.getByRole("alertdialog").getByRole("button").click();
  // This organization leads straight to the navigation, without a choice of clinic in between.
  await page.getByText("Anna Berg").click();
  await expect(tabs(page)).toBeVisible();
});

test("names an organization after its owner, or asks for the name", async ({ page, control }) => {
  const path = "/api/organization/113/complete-organization";
  // Just the first attempt fails. The second reaches the backend and gets its 204.
  await control.next({ method: "POST", path, status: 500 });
  await signIn(page, "otto@mail.example");
  await expect(page.getByRole("button", { name: "Continue" })).toBeDisabled();
  await page.getByLabel("Organization name").fill("  Otto’s practice ");
  await page.getByRole("button", { name: "Continue" }).click();
  await expect(page.getByText("Check your internet connection")).toBeVisible();
  // The field keeps the text exactly as typed, spaces included, although the request carries the
  // trimmed name.
  await expect(page.getByLabel("Organization name")).toHaveValue("  Otto’s practice ");
  await page.keyboard.press("Tab");
  // The first attempt used the button, this one uses the Enter key, and both must send the same
  // body.
  await page.getByLabel("Organization name").press("Enter");
  await expect(tabs(page)).toBeVisible();
  const named = await control.requests("POST", path);
  expect(named.map(({ body, status }) => [body, status])).toEqual([
    [{ name: "Otto’s practice" }, 500],
    [{ name: "Otto’s practice" }, 204],
  ]);
});

test("names a personal organization automatically", async ({ page, control }) => {
  await signIn(page, "olga@mail.example");
  await expect(tabs(page)).toBeVisible();
  const named = await control.requests("POST", "/api/organization/112/complete-organization");
  // Nobody typed this name. The app sent it by itself, and just once.
  expect(named.map(({ body }) => body)).toEqual([{ name: "Olga Orth" }]);
});

test("lets an owner into the app while the automatic name can't be saved", async ({
  page,
  control,
}) => {
  const path = "/api/organization/112/complete-organization";
  // The answer is held back for a minute, so the navigation has to appear while the request is
  // still open.
  await control.next({ method: "POST", path, delayMs: 60_000 });
  await signIn(page, "olga@mail.example");
  await expect(tabs(page)).toBeVisible();
});

test("lets an owner continue whose name for the organization can't be saved", async ({
  page,
  control,
}) => {
  const path = "/api/organization/113/complete-organization";
  await control.next({ method: "POST", path, delayMs: 60_000 });
  await signIn(page, "otto@mail.example");
  await page.getByLabel("Organization name").fill("Otto’s practice");
  await page.getByRole("button", { name: "Continue" }).click();
  // The way out is offered while the request is still pending, so it gets up to 15 seconds to
  // appear.
  await page.getByRole("button", { name: "Not now" }).click({ timeout: 15_000 });
  await expect(tabs(page)).toBeVisible();
});

test("asks for the name when the reloaded organization still lacks it, also at a cold start", async ({
  page,
  control,
}) => {
  const path = "/api/organization/112/complete-organization";
  // These 204 answers come from the rule and not from the backend, so the app hears of success
  // while the organization stays without a name. One is used up at the sign-in and one after the
  // reload. The press on Continue then gets through to the backend.
  await control.next({ method: "POST", path, status: 204, times: 2 });
  await signIn(page, "olga@mail.example");
  await expect(page.getByText("Check your internet connection")).toBeVisible();
  await page.reload();
  await expect(page.getByText("Check your internet connection")).toBeVisible();
  // The name that the app tried to save is offered in the field, so the user can continue without
  // typing.
  await expect(page.getByLabel("Organization name")).toHaveValue("Olga Orth");
  await page.getByRole("button", { name: "Continue" }).click();
  await expect(tabs(page)).toBeVisible();
});

// Each pair holds the words for the test's title and the rule for the first request: either no
// answer for a minute, or an immediate error.
for (const [answer, rule] of [
  ["silence", { delayMs: 60_000 }],
  ["a failure", { status: 500 }],
] as const)
  test(`lets users with an organization in despite ${answer} about invitations`, async ({
    page,
    control,
  }) => {
    const path = "/api/account/accept-invites";
    await control.next({ method: "POST", path, ...rule });
    await signIn(page, "ivy@mail.example");
    await expect(tabs(page)).toBeVisible();
    // A silent request is still open, so a reload has to start a new one. After an error nothing
    // is reloaded here, and the app must repeat the request on its own.
    if (answer === "silence") await page.reload();
    // Reads the latest request, because the first one failed or got no answer. The 204 shows that
    // a later attempt went through.
    const accepted = async () => (await control.requests("POST", path)).at(-1)?.status;
    await expect.poll(accepted).toBe(204);
    await expect(tabs(page)).toBeVisible();
    // Eastside comes from the invitation, so seeing it proves that accepting had an effect and not
    // just a good status.
    await page.goto("/select-organization");
    await expect(page.getByText("Eastside")).toBeVisible();
  });

test("accepts invitations automatically once, then on request", async ({ page, control }) => {
  const path = "/api/account/accept-invites";
  // Without an active organization the user can't be let in despite the error, unlike in the tests
  // above, so the app has to show it.
  await control.next({ method: "POST", path, status: 500 });
  // The user has no active organization yet.
  await control.patch("organizations", 117, { isDeactivated: true });
  await signIn(page, "ivy@mail.example");
  await expect(page.getByText("Something went wrong")).toBeVisible();
  await expect(page.getByRole("button", { name: "Sign out" })).toBeVisible();
  // No automatic repeat here: the count stays at 1 until the user presses the button, and is 2
  // afterwards.
  expect(await control.requests("POST", path)).toHaveLength(1);
  await page.getByRole("button", { name: "Try again" }).click();
  await expect(tabs(page)).toBeVisible();
  expect(await control.requests("POST", path)).toHaveLength(2);
  await page.goto("/select-organization");
  await expect(page.getByText("Eastside")).toBeVisible();
});

test("confirms the address before it accepts invitations", async ({ page, control }) => {
  await signIn(page, "ike@mail.example");
  await expect(page.getByText("Verify your email").first()).toBeVisible();
  // Nothing may be sent while the address is unconfirmed, not even an attempt that the backend
  // would refuse.
  expect(await control.requests("POST", "/api/account/accept-invites")).toEqual([]);
  const code = await control.code("ike@mail.example");
  await page.getByRole("textbox").first().click();
  await page.keyboard.type(code);
  await expect(tabs(page)).toBeVisible();
  const sent = (await control.requests("POST")).map(({ path }) => path);
  // Compares the first acceptance with the last confirmation. If the confirmation is at position
  // 3, the earliest acceptance may be at 4.
  expect(sent.indexOf("/api/account/accept-invites")).toBeGreaterThan(
    sent.lastIndexOf("/api/account/confirm-email"),
  );
});

test("invites, reminds and removes users of the clinic", async ({ page, control }) => {
  await signIn(page, "cleo@clinic.example");
  await expect(tabs(page)).toBeVisible();
  await page.goto("/manage-users");
  const rows = page.getByRole("list").getByRole("listitem");
  await expect(rows).toHaveCount(5);

  await page.getByRole("button", { name: "Invite user" }).click();
  const email = page.getByRole("dialog").getByRole("textbox");
  // This address has no dot after the @ and must be refused in the dialog. The list of requests
  // below shows that it was never sent.
  await email.fill("new@clinic");
  await email.press("Enter");
  await expect(page.getByText("Enter a valid email address")).toBeVisible();
  await email.fill(" New@clinic.example ");
  // The delay keeps the first request open while Enter is pressed again, so a second invitation
  // would show up in the list below.
  await control.next({ method: "POST", path: "/api/invite", delayMs: 300 });
  await email.press("Enter");
  await email.press("Enter");
  await expect(page.getByRole("dialog")).toBeHidden();
  await expect(rows).toHaveCount(6);
  const invited = await control.requests("POST", "/api/invite");
  expect(invited.map(({ body }) => body)).toEqual([
    { clinicId: 21, email: "new@clinic.example", clinicUserRole: "AppUser" },
  ]);

  // The text becomes a pattern, so the beginning of an address is enough to find its row.
  const openActions = (address: string) =>
    page.getByRole("button", { name: new RegExp(address) }).click();
  await openActions("ann@");
  // The first attempt fails, and the action has to stay open for another press. It disappears once
  // the second attempt succeeds.
  await control.next({ method: "POST", path: "/api/invite/i2/resend", status: 500 });
  const resend = page.getByRole("button", { name: "Send invitation again" });
  await resend.click();
  await expect(page.getByText("Something went wrong")).toBeVisible();
  await resend.click();
  await expect(resend).toBeHidden();
  // Skips the failed first request. The pattern wants a character other than a slash before
  // "/register", so an address ending in "//register" fails.
  const [, sent] = await control.requests("POST", "/api/invite/i2/resend");
  expect(sent?.body).toEqual({ callbackUri: expect.stringMatching(/[^/]\/register$/) });

  await openActions("bo@");
  // This row belongs to a user and not to an open invitation, so there is nothing to send again.
  await expect(resend).toBeHidden();
  // The second half of a double press must not answer the confirmation that opens.
  await page.getByRole("button", { name: "Remove user" }).dblclick();
  const question = page.getByRole("alertdialog");
  await expect(question).toContainText("bo@clinic.example");
  await expect(question).toContainText("North Ward");
  await question.getByRole("button", { name: "Remove user" }).click();
  // The 5 users became 6 with the invitation and are 5 again after the removal.
  await expect(rows).toHaveCount(5);
  expect(await control.requests("DELETE", "/api/clinic/21/user/u2")).toHaveLength(1);
});

test("shows nothing of the clinic's users once the session has ended", async ({
  page,
  control,
}) => {
  await signIn(page, "cleo@clinic.example");
  await expect(tabs(page)).toBeVisible();
  // With tokens that last one second, the app soon needs a new one, so rejecting the refresh later
  // ends the session at the next request.
  await control.tokens({ accessSeconds: 1 });
  await page.reload();
  await expect(tabs(page)).toBeVisible();
  await page.goto("/manage-users");
  await page.getByRole("button", { name: /ann@/ }).click();
  // Comes after the list has opened, because loading it still needs tokens that can be refreshed.
  await control.tokens({ rejectRefresh: true });
  await page.getByRole("button", { name: "Send invitation again" }).click();
  await expect(page.getByText("You are signed out")).toBeVisible();
  // Counts instead of checking visibility: the address must be gone from the page, not just
  // covered by the sign-in.
  await expect(page.getByText("ann@clinic.example")).toHaveCount(0);
  await expect(page.getByLabel("Email or username")).toBeEditable();
});

test("offers a retry when the users can't be loaded, and nothing without the right", async ({
  page,
  control,
}) => {
  await signIn(page, "cleo@clinic.example");
  await expect(tabs(page)).toBeVisible();
  // One failure is enough, since the list must wait for the user's press and then load normally.
  await control.next({ path: "/api/organization/1/users", status: 500 });
  await page.goto("/manage-users");
  await page.getByRole("button", { name: "Try again" }).click();
  await expect(page.getByRole("listitem")).toHaveCount(5);

  // Takes away the right to manage users. After the reload, neither the list nor the invitation
  // may be offered.
  await control.patch("organizations", 1, {
    settings: [{ name: "DisableInAppUserManagement", value: "True" }],
  });
  await page.reload();
  await expect(page.getByText("Something went wrong. Please try again.")).toBeVisible();
  await expect(page.getByRole("button", { name: "Invite user" })).toBeHidden();
});

test("leads to the interpreters of the organization", async ({ page, control }) => {
  await control.patch("interpreterServices", "s3", { websiteUri: "javascript:alert(1)" });
  await signIn(page, "bo@clinic.example");
  await expect(tabs(page)).toBeVisible();
  await page.goto("/interpreter-services");
  await expect(page.getByRole("button", { name: /Sign language/ })).toBeVisible();
  await expect(page.getByText("Written translation")).toBeHidden();
  await page.getByRole("button", { name: /Planned interpreting/ }).click();

  const visits = page.getByRole("group", { name: "Planned visits" });
  await expect(visits).toContainText("1. Planned visits");
  // The wait for the new window starts together with the press. Started afterwards, it could miss
  // a window that opens at once.
  const [opened] = await Promise.all([
    page.waitForEvent("popup"),
    visits.getByRole("button", { name: "Open" }).last().click(),
  ]);
  expect(new URL(opened.url()).pathname).toBe("/pages/faq");
  const phone = page.getByRole("group", { name: "Phone interpreters" });
  await expect(phone.getByRole("button")).toHaveCount(1);
});

test("doesn't say that there are no interpreters while they are loading", async ({
  page,
  control,
}) => {
  const path = "/api/organization/1/interpreter-service";
  // Delays up to nine requests, so that a repeated one can't bring the list early and end the
  // loading state before it is checked.
  await control.next({ path, delayMs: 1500, times: 9 });
  await signIn(page, "bo@clinic.example");
  await expect(tabs(page)).toBeVisible();
  await page.goto("/interpreter-services");
  await expect(page.getByRole("progressbar")).toBeVisible();
  await expect(page.getByText("No interpreter services")).toBeHidden();
  await expect(page.getByRole("button", { name: /Sign language/ })).toBeVisible();
});

test("doesn't take a failed request for an empty list", async ({ page }) => {
  const path = "**/api/organization/1/interpreter-service";
  // Answers in the browser and goes on failing until unroute, so the app's automatic repeats can't
  // fill the list too early.
  await page.route(path, (route) => route.fulfill({ status: 500 }));
  await signIn(page, "bo@clinic.example");
  await expect(tabs(page)).toBeVisible();
  await page.goto("/interpreter-services");
  await expect(page.getByText("Something went wrong")).toBeVisible();
  await expect(page.getByText("No interpreter services")).toBeHidden();
  await page.unroute(path);
  // The app also retries automatically, and may remove the button during the press.
  const pressed = page.getByRole("button", { name: "Try again" }).click({ timeout: 5000 });
  // A press that fails because the button has gone is fine. The list must appear either way.
  await Promise.allSettled([pressed]);
  await expect(page.getByRole("button", { name: /Sign language/ })).toBeVisible();
});

test("says when an organization has no interpreters", async ({ page }) => {
  await signIn(page, "pat@mail.example");
  await expect(tabs(page)).toBeVisible();
  await page.goto("/interpreter-services");
  await expect(page.getByText("No interpreter services")).toBeVisible();
});
