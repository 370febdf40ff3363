/*
 * Checks in the phone build how sign-in reacts to a configuration that the app reads from a global
 * object on the window. The tests plant that object before the page loads or while it is running,
 * then look at which sign-in controls appear and what the server received. Plain credentials and
 * single sign-on are both covered, including refused input.
 */
import { expect, test, type Page } from "./fixtures";

test.use({ build: "phone" });

/**
 * An init script runs in each new document before the page's own scripts, so the object is there
 * when the app starts. It has to be registered before page.goto.
 */
const manage = (page: Page, config: object) =>
  page.addInitScript((value) => {
    (window as { __managedConfiguration?: object }).__managedConfiguration = value;
  }, config);

test("a device with credentials signs in automatically", async ({ page, control }) => {
  await manage(page, { loginUsername: " North Ward ", loginPassword: "test1234" });
  await page.goto("/");
  await expect(page.getByText("Library", { exact: true })).toBeVisible();
  const [login] = await control.requests("POST", "/api/account/login");
  // The configured name has a space at each end, and the request must carry it without them.
  expect(login?.body).toEqual({ username: "North Ward", password: "test1234" });
});

test("a device that gets its settings while the app is in the background applies them when it returns", async ({
  page,
}) => {
  await page.goto("/");
  await expect(page.getByRole("button", { name: "Create free account" })).toBeVisible();
  // The page is already loaded here, so the object is swapped in place and a focus event stands
  // for the return to the app. Each call replaces the whole object, so the second configuration no
  // longer contains forceSSO.
  const comeBackWith = (config: object) =>
    page.evaluate((value) => {
      (window as { __managedConfiguration?: object }).__managedConfiguration = value;
      window.dispatchEvent(new Event("focus"));
    }, config);
  await comeBackWith({ forceSSO: true });
  await expect(page.getByRole("button", { name: "Create free account" })).toHaveCount(0);
  await comeBackWith({ loginUsername: "North Ward", loginPassword: "test1234" });
  await expect(page.getByText("Library", { exact: true })).toBeVisible();
});

test("a device of a known organization needs one press", async ({ page, control }) => {
  // The flag is the string "1" here instead of a boolean, and the domain has a leading @ and a
  // capital letter. The request at the end must contain it as forced.example.
  await manage(page, { forceSSO: "1", ssoDomain: "@Forced.example" });
  await page.goto("/");
  await expect(page.getByRole("button", { name: "Create free account" })).toHaveCount(0);
  // Waiting starts before the press, because a popup that opens before anyone listens would be
  // missed.
  const opening = page.waitForEvent("popup");
  await page.getByRole("button", { name: "Continue with Forced Hospital" }).click();
  const provider = await opening;
  await provider.locator("input[name=email]").fill("sam@forced.example");
  await provider.getByRole("button", { name: "Allow" }).click();
  await expect(page.getByText("Library", { exact: true })).toBeVisible();
  const [sent] = await control.requests("POST", "/api/account/organization-sso/authenticate");
  expect(sent?.body).toMatchObject({ domain: "forced.example" });
});

test("with enforced single sign-on, user names and unknown addresses are refused with an explanation", async ({
  page,
  control,
}) => {
  await manage(page, { forceSSO: true });
  await page.goto("/");
  await page.getByRole("button", { name: "Sign in" }).click();
  await expect(page.getByRole("link", { name: "Create account" })).toHaveCount(0);
  const identifier = page.getByRole("textbox", { name: "Email or username" });
  await identifier.fill("North Ward");
  await page.keyboard.press("Enter");
  await expect(page.getByText("Enter a valid email address")).toBeVisible();
  // The user name must be refused without asking the server, so no discovery request may exist at
  // this point.
  expect(await control.requests("POST", "/api/account/organization-sso/discover")).toEqual([]);
  await identifier.fill("anna@clinic.example");
  await page.keyboard.press("Enter");
  await expect(page.getByText("Single sign-on isn’t set up for this address.")).toBeVisible();
});
