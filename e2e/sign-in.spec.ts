/*
 * Drives the app in a browser through account creation, sign-in by password or identity provider,
 * returning sessions and sign-out. The tests act through the small helpers, then compare what the
 * page shows with the requests that `control` reports for a method and path. `control.next`
 * prepares the answer to a coming request, so it must be called before the step that causes that
 * request. `savedTexts` reads back what the browser has stored, which shows whether a session was
 * kept, renewed or removed.
 */
import { expect, test, type Page } from "./fixtures";
import { savedTexts } from "./storedSession";

/**
 * Stands for "signed in": tests wait for this text before they read requests or storage.
 */
const tabs = (page: Page) => page.getByText("Library", { exact: true });
/**
 * Without `exact`, "Email" would also match "Email or username".
 */
const field = (page: Page, label: string) =>
  page.getByRole("textbox", { name: label, exact: true });
/**
 * Without `exact`, "Continue" would also match "Continue with Google", and Playwright refuses a
 * click that has several matches.
 */
const press = (page: Page, name: string) => page.getByRole("button", { name, exact: true }).click();

async function openLogin(page: Page) {
  await page.goto("/");
  await press(page, "Sign in");
}

async function typeIdentifier(page: Page, identifier: string) {
  await field(page, "Email or username").fill(identifier);
  await page.keyboard.press("Enter");
}

/**
 * Filling the password waits until the second step shows its field. The function returns right
 * after Enter, without waiting for a result, so callers must wait for the outcome themselves and
 * can act while the sign-in is still running.
 */
async function logIn(page: Page, identifier: string, password = "test1234") {
  await openLogin(page);
  await typeIdentifier(page, identifier);
  await field(page, "Password").fill(password);
  await page.keyboard.press("Enter");
}

/** Completes the identity provider's page. */
async function atProvider(page: Page, button: string, email: string, answer = "Allow") {
  // The wait has to begin before the press. Started afterwards, it could miss a popup that opens
  // at once and would then run into its timeout.
  const opening = page.waitForEvent("popup");
  await press(page, button);
  const provider = await opening;
  await provider.locator("input[name=email]").fill(email);
  await provider.getByRole("button", { name: answer }).click();
}

test("a new user is in the app after two fields, and nothing is sent twice", async ({
  page,
  control,
}) => {
  await page.goto("/");
  await expect(page.getByRole("heading", { name: "Talk with your patients" })).toBeInViewport();
  await page.getByRole("button", { name: "Next" }).click();
  await expect(page.getByRole("heading", { name: "Check how accurate" })).toBeInViewport();
  // Nobody has signed in yet, so starting the app must not try to renew a session.
  expect(await control.requests("POST", "/api/account/refresh")).toEqual([]);

  await press(page, "Create free account");
  // The outer spaces and capitals must be gone from the request checked below, whereas the
  // password " good pass " keeps its spaces.
  await field(page, "Email").fill(" New.Nurse@Mail.example ");
  await press(page, "Continue");
  // Long enough, but "aaaabbbb" has just two different characters where four are required, so it
  // must be refused before a request is sent.
  await field(page, "Create a password").fill("aaaabbbb");
  // An unhurried press: leaving the field closes the note above the button, which stays in its place.
  await page.getByRole("button", { name: "Continue", exact: true }).click({ delay: 400 });
  await expect(page.getByText("at least 4 different characters")).toBeVisible();
  expect(await control.requests("POST", "/api/account/register")).toEqual([]);

  // Keeps the registration unanswered for 600 ms, so that the second Enter and the click arrive
  // while it is pending. With a quick answer they would prove nothing.
  await control.next({ method: "POST", path: "/api/account/register", delayMs: 600 });
  await field(page, "Create a password").fill(" good pass ");
  await page.keyboard.press("Enter");
  await page.keyboard.press("Enter");
  // `force` skips Playwright's wait for a clickable button, so the press is made even if the
  // button is disabled at that moment.
  await page.getByRole("button", { name: "Continue" }).click({ force: true });
  await expect.poll(() => control.requests("GET", "/api/user/info")).toHaveLength(1);
  await expect(page.getByRole("heading", { name: "Create account" })).toHaveCount(0);

  const registrations = await control.requests("POST", "/api/account/register");
  // Comparing the whole list checks the number as well as the content: a second registration would
  // make it longer and fail.
  expect(registrations.map(({ body }) => body)).toEqual([
    { email: "new.nurse@mail.example", password: " good pass ", sendVerificationCode: false },
  ]);
  expect(await control.requests("POST", "/api/account/login")).toHaveLength(1);
});

test("a registration whose response got lost is completed by the next press", async ({
  page,
  control,
}) => {
  await page.route(
    "**/api/account/register",
    async (route) => {
      // The order matters: `fetch` lets the server handle the registration, then `abort` withholds
      // its answer from the page. With `times: 1` the next press goes through normally.
      await route.fetch();
      await route.abort();
    },
    { times: 1 },
  );
  await page.goto("/");
  await press(page, "Create free account");
  await field(page, "Email").fill("new.nurse@mail.example");
  await page.keyboard.press("Enter");
  await field(page, "Create a password").fill("good pass");
  await page.keyboard.press("Enter");
  await expect(page.getByText("That didn’t work")).toBeVisible();
  await press(page, "Continue");
  await expect(page.getByText("Your account is ready")).toBeVisible();
  // The second request meets an account that the first one has already created, and the user must
  // still reach the success text.
  expect(await control.requests("POST", "/api/account/register")).toHaveLength(2);
});

test.describe("refusals", () => {
  for (const [who, password, message] of [
    ["anna@clinic.example", "wrong", "That password isn’t right"],
    ["nobody@clinic.example", "test1234", "We couldn’t find this account"],
    ["dora@mail.example", "test1234", "has been deactivated"],
  ] as const)
    test(`${who} with ${password} gets an explanation`, async ({ page, control }) => {
      // The part of a phone's screen that an open keyboard leaves.
      await page.setViewportSize({ width: 375, height: 400 });
      await logIn(page, who, password);
      // The ratio of 1 demands that the whole message lies within the 400 pixels of height. A
      // plain visibility check would also accept a message below the edge.
      await expect(page.getByText(message)).toBeInViewport({ ratio: 1 });
      // The rejected password stays in its field for correction, and the single request shows that
      // the app doesn't retry a refusal by itself.
      await expect(field(page, "Password")).toHaveValue(password);
      expect(await control.requests("POST", "/api/account/login")).toHaveLength(1);
    });

  test("empty fields, a taken address and a lost connection are explained in place", async ({
    page,
    control,
  }) => {
    await openLogin(page);
    await press(page, "Continue");
    await expect(page.getByText("Enter your email address or username.")).toBeVisible();
    await typeIdentifier(page, "anna@clinic.example");
    await press(page, "Sign in");
    await expect(page.getByText("Enter your password.")).toBeVisible();

    // The lost connection is reported in a dialog, unlike the empty fields above. Closing it must
    // leave the password in place.
    await control.next({ path: "/api/account/login", drop: true });
    await field(page, "Password").fill("test1234");
    await page.keyboard.press("Enter");
    await expect(page.getByRole("alertdialog")).toBeVisible();
    await page.getByRole("alertdialog").getByRole("button").click();
    await expect(field(page, "Password")).toHaveValue("test1234");

    await page.goto("/");
    await press(page, "Create free account");
    await field(page, "Email").fill("anna@clinic.example");
    await page.keyboard.press("Enter");
    await expect(page.getByText("There is already an account")).toBeVisible();
    await expect(field(page, "Email")).toHaveValue("anna@clinic.example");
  });
});

test("quick double presses act like single ones, and send nothing twice", async ({
  page,
  control,
}) => {
  await page.goto("/");
  // The second click can land on whatever the first one brought up in the same place, and the next
  // step must still be reached.
  await page.getByRole("button", { name: "Sign in" }).dblclick();
  await field(page, "Email or username").fill("bo@clinic.example");
  // Holds the lookup of the address for 500 ms, so that the second click and the early typing
  // below fall into the wait.
  await control.next({ path: "/api/account/organization-sso/discover", delayMs: 500 });
  await page.getByRole("button", { name: "Continue", exact: true }).dblclick();
  // A password that is typed before its field appears must not end up in the address.
  await field(page, "Email or username").pressSequentially("test1234");
  // Waits for the field and replaces its content. The sign-in succeeds only if the early typing
  // has left the address unchanged.
  await field(page, "Password").fill("test1234");
  await control.next({ path: "/api/account/login", delayMs: 500 });
  await page.getByRole("button", { name: "Sign in" }).dblclick();
  await page.keyboard.press("Enter");
  await expect(tabs(page)).toBeVisible();
  expect(await control.requests("POST", "/api/account/organization-sso/discover")).toHaveLength(1);
  expect(await control.requests("POST", "/api/account/login")).toHaveLength(1);
});

test("a ward signs in with its name as typed", async ({ page, control }) => {
  // Only the outer spaces are removed. Capitals and the inner space stay, unlike in the address of
  // a registration, which is sent in lower case.
  await logIn(page, " North Ward ");
  await expect(tabs(page)).toBeVisible();
  const [login] = await control.requests("POST", "/api/account/login");
  expect(login?.body).toEqual({ username: "North Ward", password: "test1234" });
});

for (const provider of ["Google", "Microsoft"] as const)
  test(`${provider} signs a known user in, and reports a failure`, async ({ page, control }) => {
    const button = `Continue with ${provider}`;
    await openLogin(page);
    await atProvider(page, button, "bo@clinic.example", "Cancel");
    // Of the two providers, only Microsoft is expected to answer a cancelled attempt with a
    // dialog, which has to be closed before the button is pressed again.
    if (provider === "Microsoft") await page.getByRole("alertdialog").getByRole("button").click();
    expect(await control.requests("POST", "/api/account/validate-sso-token")).toEqual([]);

    // Applies to the next attempt alone, so the one after it gets the normal answer and signs the
    // user in.
    await control.next({
      path: "/api/account/validate-sso-token",
      status: 401,
      body: { success: false, errorFeedbackKey: "AccountDeactivated" },
    });
    await atProvider(page, button, "bo@clinic.example");
    await expect(page.getByText("has been deactivated")).toBeVisible();

    await atProvider(page, button, "bo@clinic.example");
    await expect(tabs(page)).toBeVisible();
    const sent = await control.requests("POST", "/api/account/validate-sso-token");
    // Three attempts give two requests, since the cancelled one sends none. The pattern wants two
    // dots with something between them, as in "a.b.c", the form of a JSON Web Token.
    expect(sent.map(({ body }) => body)).toEqual(
      Array(2).fill({ provider: provider.toLowerCase(), token: expect.stringMatching(/\..+\./) }),
    );
  });

test("an organization with enforced single sign-on offers nothing else", async ({
  page,
  control,
}) => {
  await openLogin(page);
  await typeIdentifier(page, "Sam@Forced.example");
  await expect(page.getByText("Your organization requires you to sign in this way.")).toBeVisible();
  // Checked after the explanation has appeared. Earlier, the count would be zero simply because
  // the step had not changed yet.
  await expect(page.getByText("Continue with password")).toHaveCount(0);
  await atProvider(page, "Continue with Forced Hospital", "sam@forced.example", "Cancel");
  await expect(page.getByText("Something went wrong. Please try again.")).toBeVisible();
  await atProvider(page, "Continue with Forced Hospital", "sam@forced.example");
  await expect(tabs(page)).toBeVisible();
  const [sent] = await control.requests("POST", "/api/account/organization-sso/authenticate");
  expect(sent?.body).toMatchObject({ email: "sam@forced.example" });
});

test("with optional single sign-on, the password still works", async ({ page, control }) => {
  // Moves the user to an address of the organization with optional single sign-on. This has to
  // happen before the address is looked up.
  await control.patch("users", "u2", {
    username: "bo@optional.example",
    email: "bo@optional.example",
  });
  await openLogin(page);
  await typeIdentifier(page, "bo@optional.example");
  await expect(page.getByRole("button", { name: "Continue with Optional Hospital" })).toBeVisible();
  await page.getByRole("link", { name: "Continue with password" }).click();
  await field(page, "Password").fill("test1234");
  await press(page, "Sign in");
  await expect(tabs(page)).toBeVisible();
});

test.describe("a returning user", () => {
  // Uses `control`, so that its reset comes before the sign-in.
  test.beforeEach(async ({ page, control: _reset }) => {
    await logIn(page, "bo@clinic.example");
    await expect(tabs(page)).toBeVisible();
    // The tabs can show before the account has been stored. The tests below load the page again
    // and depend on the stored session, so they must not start earlier.
    await expect
      .poll(async () => (await savedTexts(page))["lumaro.state/account"])
      .toContain("Bo Lind");
  });

  test("needs no sign-in, with a valid token or an expired one", async ({ page, control }) => {
    const refreshes = () => control.requests("POST", "/api/account/refresh");
    const token = async () => (await savedTexts(page))["narvo.kvo.token"];
    const first = await token();
    // The next tokens expire almost at once.
    await control.tokens({ accessSeconds: 10 });
    await page.goto("/");
    await expect(tabs(page)).toBeVisible();
    // A changed token shows that a short-lived one has been stored. Reloading before that would
    // still use the first, longer-lived token.
    await expect.poll(token).not.toBe(first);
    const before = (await refreshes()).length;
    await page.reload();
    await expect(tabs(page)).toBeVisible();
    // The test doesn't fix how many renewals a reload causes, just that there is at least one
    // more. The one login is that of the setup.
    expect((await refreshes()).length).toBeGreaterThan(before);
    expect(await control.requests("POST", "/api/account/login")).toHaveLength(1);
  });

  test("gets an explanation when the session was ended elsewhere", async ({ page, control }) => {
    // Both are needed to end the session: with the access token expired alone, the app could still
    // renew it.
    await control.tokens({ expireAccess: true, rejectRefresh: true });
    await page.goto("/");
    await expect(page.getByText("You are signed out.")).toBeVisible();
    await expect(field(page, "Email or username")).toBeVisible();
    await press(page, "Go back");
    await expect(page.getByRole("button", { name: "Create free account" })).toBeVisible();
    // Ignores case, so that "narvo.kvo.refreshToken" and "narvo.kvo.userRoles" are found as well
    // as "narvo.kvo.token".
    expect(Object.keys(await savedTexts(page)).filter((key) => /token|roles/i.test(key))).toEqual(
      [],
    );
  });

  test("gets in without a network; the token is checked when the network is back", async ({
    page,
    control,
  }) => {
    // The page itself loads, as on a phone, and nothing else does.
    await page.route(/\/api\/|\/hubs\//, (route) => route.abort("internetdisconnected"));
    // The page's address answers a GET but not a HEAD, so the document loads while a check of the
    // connection by HEAD fails.
    await page.route("/", (route) =>
      route.request().method() === "HEAD" ? route.abort("internetdisconnected") : route.continue(),
    );
    await page.goto("/");
    await expect(tabs(page)).toBeVisible();

    // The session is ended before the routes are lifted, so the first request that gets through
    // already meets the refusal.
    await control.tokens({ expireAccess: true, rejectRefresh: true });
    await page.unrouteAll();
    // Lifting routes doesn't change the browser's own network state, so the event has to be sent
    // by hand.
    await page.evaluate(() => dispatchEvent(new Event("online")));
    await expect(page.getByText("You are signed out.")).toBeVisible();
  });
});

test("a user who goes back during a slow sign-in stays signed out, and the next one can sign in", async ({
  page,
  control,
}) => {
  // Holds back one of the answers that the sign-in needs, which leaves it unfinished for three
  // seconds after the login itself.
  await control.next({ path: "/api/user/organizations", delayMs: 3000 });
  await logIn(page, "cleo@clinic.example");
  await expect.poll(() => control.requests("POST", "/api/account/login")).toHaveLength(1);
  // Going back has to follow the storing of the token, because then there is something to undo.
  await expect.poll(async () => (await savedTexts(page))["narvo.kvo.token"]).toBeTruthy();
  await press(page, "Go back");
  await typeIdentifier(page, "bo@clinic.example");
  await field(page, "Password").fill("test1234");
  await page.keyboard.press("Enter");
  await expect(tabs(page)).toBeVisible();
  // Waits until the first response has arrived.
  await page.waitForTimeout(3000);
  await expect(tabs(page)).toBeVisible();
  // The late answer for the first user must neither replace nor join the data of the second. The
  // one logout ends the abandoned session.
  const saved = JSON.stringify(await savedTexts(page));
  expect(saved).toContain("Bo Lind");
  expect(saved).not.toContain("cleo@clinic.example");
  expect(await control.requests("POST", "/api/account/logout")).toHaveLength(1);
});

test("a tab that was left open doesn't continue with the former user's account", async ({
  page,
  context,
}) => {
  await logIn(page, "anna@clinic.example");
  await expect(page.getByText("Northside")).toBeVisible();
  // Pages of one context share their storage, so this tab is signed in without a login of its own.
  const forgotten = await context.newPage();
  await forgotten.goto("/");
  await expect(forgotten.getByText("Northside")).toBeVisible();
  // Imitates the return to the tab. It is called after the second user has signed in, while this
  // tab still shows the first one's data.
  const comeBack = () =>
    forgotten.evaluate(() => void document.dispatchEvent(new Event("visibilitychange")));

  await press(page, "Previous");
  await expect(page.getByRole("button", { name: "Create free account" })).toBeVisible();
  await logIn(page, "pat@mail.example");
  await expect(tabs(page)).toBeVisible();
  await comeBack();
  await expect(tabs(forgotten)).toBeVisible();
  await expect(forgotten.getByText("Northside")).toHaveCount(0);
  // Changes are saved after a pause.
  const saved = async () => JSON.stringify(await savedTexts(page));
  // Waits until the new user's data is stored. Before that, the absence of "Northside" would say
  // little about what gets saved.
  await expect.poll(async () => (await saved()).includes("pat@mail.example")).toBe(true);
  expect(await saved()).not.toContain("Northside");
});

test("a tab that gets the focus during a sign-in continues with it", async ({ page, control }) => {
  // The focus event comes about 500 ms after the login, well within these 1500 ms, so it meets a
  // sign-in that is still running.
  await control.next({ method: "GET", path: "/api/user/info", delayMs: 1500 });
  await logIn(page, "pat@mail.example");
  // The attribute lives as long as the document. Finding it at the end proves that the page was
  // not reloaded.
  await page.evaluate(() => void document.body.setAttribute("data-same", ""));
  await expect.poll(() => control.requests("POST", "/api/account/login")).toHaveLength(1);
  await page.waitForTimeout(500);
  await page.evaluate(() => void window.dispatchEvent(new Event("focus")));
  await expect(tabs(page)).toBeVisible();
  await expect(page.locator("body[data-same]")).toHaveCount(1);
});

test("a storage that can't be read on return ends no session", async ({ page, control }) => {
  await logIn(page, "cleo@clinic.example");
  await expect(tabs(page)).toBeVisible();
  await page.evaluate(async () => {
    // The original method is kept and put back after 500 ms, so the failure covers the reads that
    // follow the focus event and no later ones.
    const { get } = IDBObjectStore.prototype;
    IDBObjectStore.prototype.get = () => {
      throw new DOMException("The connection was lost.", "UnknownError");
    };
    window.dispatchEvent(new Event("focus"));
    await new Promise((resolve) => setTimeout(resolve, 500));
    IDBObjectStore.prototype.get = get;
  });
  // A request that must not happen can't be waited for, so the test leaves time for one to be
  // sent.
  await page.waitForTimeout(1500);
  expect(await control.requests("POST", "/api/account/logout")).toEqual([]);
  await expect(tabs(page)).toBeVisible();
});

test("on a shared device no data of the former user stays", async ({ page, control }) => {
  await logIn(page, "anna@clinic.example");
  await expect(page.getByText("Northside")).toBeVisible();
  // Read before the sign-out, which removes it. The check for a value prevents a later comparison
  // with "Bearer undefined".
  const token = (await savedTexts(page))["narvo.kvo.token"];
  expect(token).toBeTruthy();
  await press(page, "Previous");
  await expect(page.getByRole("button", { name: "Create free account" })).toBeVisible();

  await expect.poll(() => control.requests("POST", "/api/account/logout")).toHaveLength(1);
  const [logout] = await control.requests("POST", "/api/account/logout");
  expect(logout?.headers["authorization"]).toBe(`Bearer ${token}`);
  await page.goto("/pages/about");
  const saved = JSON.stringify(await savedTexts(page));
  // The text holds keys as well as values, so one search finds both personal data and leftover
  // session entries.
  for (const trace of [
    "anna",
    "Anna",
    "Northside",
    "North Ward",
    "narvo.kvo.token",
    "refreshToken",
    "userRoles",
  ])
    expect(saved).not.toContain(trace);
});
