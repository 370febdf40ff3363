/*
 * Plays phrases and checks who finds them afterwards in the session log, across reloads, users,
 * tabs and organizations. speak is the common way to create an entry: it opens a phrase and
 * returns when its sound has been requested. The history pages are then read in the same tab or
 * another one. Signing out goes through the settings page, and a test has to wait for the
 * signed-in state before it opens further pages.
 */
import { button } from "./button";
import { type Control, expect, test, type Page } from "./fixtures";
import { signIn } from "./signIn";

const pain = "/library/content-group-area?contentGroupId=12";

/** Opens a phrase, and waits until it plays. */
async function speak(page: Page, control: Control, text: string, id: number) {
  await page.goto(pain);
  await page.getByRole("menuitem", { name: text, exact: true }).click();
  const asked = async () => (await control.requests("GET")).map(({ path }) => path);
  const sound = new RegExp(`/label/${id}/.*/sound$`, "i");
  // For id 101 this waits for a GET whose path contains "/label/101/" and ends in "/sound". All
  // requests so far are searched, so a test that plays the same id twice wouldn't wait the second
  // time.
  await expect.poll(asked).toContainEqual(expect.stringMatching(sound));
}

async function start(page: Page, user = "bo@clinic.example") {
  await signIn(page, user);
  // Callers go straight to another page, so the sign-in has to be complete here.
  await expect(page.getByRole("navigation").getByRole("button", { name: "Library" })).toBeVisible();
}

test.describe("the session log", () => {
  // The page itself reads the clipboard back, which the browser refuses without this permission.
  test.use({ permissions: ["clipboard-read", "clipboard-write"] });

  test("lists the translations, and can be copied, saved and deleted for good", async ({
    page,
    control,
  }) => {
    await start(page);
    await speak(page, control, "Where does it hurt?", 101);
    await page.goto("/history");
    const entry = page.getByText("Where does it hurt?");
    await expect(entry).toBeVisible();
    // By default the log shows only the original text; the translation appears once both languages
    // are switched on.
    await expect(page.getByText("¿Dónde le duele?")).toHaveCount(0);

    await page.getByRole("button", { name: "More actions for" }).click();
    await page.getByRole("dialog").getByText("Copy translations").click();
    await page.getByRole("dialog").getByRole("button", { name: "Copy translations" }).click();
    // Gives a date such as "March 5, 2031". The replacement below turns it into the pattern "March
    // 5(st|nd|rd|th), 2031", so any ordinal ending is accepted.
    const day = new Intl.DateTimeFormat("en-US", { dateStyle: "long" }).format(new Date());
    await expect
      .poll(() => page.evaluate(() => navigator.clipboard.readText()))
      .toMatch(
        new RegExp(
          `^${day.replace(/(\d+),/, "$1(st|nd|rd|th),")}\nEnglish → .*Spanish\n\\d\\d:\\d\\d • Verified\nEnglish: Where does it hurt\\?\n.*Spanish: ¿Dónde le duele\\?$`,
        ),
      );
    await expect(page.getByRole("dialog")).toHaveCount(0);

    await page.getByRole("button", { name: "More actions for" }).click();
    await page.getByRole("dialog").getByText("Save session").click();
    await page.getByRole("alertdialog").getByRole("button", { name: "Save" }).click();
    // Saving moves the entries out of the current log, which is empty afterwards, and into a saved
    // session.
    await expect(page.getByText("Nothing here yet", { exact: false })).toBeVisible();
    await button(page, "Saved sessions").click();
    await page.getByText("Translations: 1").click();
    await expect(entry).toBeVisible();
    await button(page, "Delete").click();
    await page.getByRole("alertdialog").getByRole("button", { name: "Delete" }).click();
    await expect(page.getByText("You haven’t saved any sessions yet.")).toBeVisible();
    // Reads the saved sessions from storage again, so a deletion that only changed the screen
    // would be noticed.
    await page.reload();
    await expect(page.getByText("You haven’t saved any sessions yet.")).toBeVisible();
  });

  test("keeps nothing while it is off", async ({ page, control }) => {
    await start(page);
    await speak(page, control, "Where does it hurt?", 101);
    await page.goto("/history-settings");
    // Switched on so that the older entry can be recognized by its translation. Turning the log
    // off has to stop new entries without removing those already there.
    await page.getByRole("switch", { name: "Show both languages" }).click();
    await page.getByRole("switch", { name: "Keep a session log" }).click();
    await speak(page, control, "Are you tired?", 102);
    await page.goto("/history");
    await expect(page.getByText("The session log is off")).toBeVisible();
    await expect(page.getByText("¿Dónde le duele?")).toBeVisible();
    await expect(page.getByText("Are you tired?")).toHaveCount(0);
  });

  test("belongs to one user, and is there when they return", async ({ page, control }) => {
    await start(page);
    await speak(page, control, "Where does it hurt?", 101);
    await page.goto("/settings");
    await button(page, "Sign out").click();
    // The second user signs in on the same device, where the first one's entries must stay hidden
    // but not be lost.
    await start(page, "cleo@clinic.example");
    await page.goto("/history");
    await expect(page.getByText("Nothing here yet", { exact: false })).toBeVisible();

    await page.goto("/settings");
    await button(page, "Sign out").click();
    await start(page);
    await page.goto("/history");
    await expect(page.getByText("Where does it hurt?")).toBeVisible();
  });
});

test("all tabs of a browser write one log", async ({ page, context, control }) => {
  await start(page);
  // Pages of one context share storage and session, so this tab is signed in already.
  const other = await context.newPage();
  await other.goto("/history");
  await expect(other.getByText("Nothing here yet", { exact: false })).toBeVisible();
  await speak(page, control, "Where does it hurt?", 101);
  // The other tab isn't reloaded, so the new entry has to reach a page that is already open.
  await expect(other.getByText("Where does it hurt?")).toBeVisible();
  await speak(other, control, "Are you tired?", 102);
  await page.goto("/history");
  await expect(page.getByText("Where does it hurt?")).toBeVisible();
  await expect(page.getByText("Are you tired?")).toBeVisible();
});

test("open tabs show each user their own log, whichever user has signed in and out in another tab", async ({
  page,
  context,
  control,
}) => {
  const other = await context.newPage();
  // Opened before anyone signs in, so this tab has the app running while users change in the other
  // one.
  await other.goto("/");
  await start(page);
  await speak(page, control, "Where does it hurt?", 101);
  await page.goto("/history");
  await page.getByRole("button", { name: "More actions for" }).click();
  await page.getByRole("dialog").getByText("Save session").click();
  await page.getByRole("alertdialog").getByRole("button", { name: "Save" }).click();
  await page.goto("/settings");
  await button(page, "Sign out").click();
  await expect(page.getByRole("button", { name: "Sign in" })).toBeVisible();

  // Each tab is signed in to as it was left.
  const look = async (tab: Page, user: string, count: string) => {
    await tab.bringToFront();
    await tab.getByRole("button", { name: "Sign in" }).click();
    await tab.getByLabel("Email or username").fill(user);
    await button(tab, "Continue").click();
    await tab.getByRole("textbox", { name: "Password", exact: true }).fill("test1234");
    await button(tab, "Sign in").click();
    await button(tab, "Open session log").first().click();
    await button(tab, "Saved sessions").click();
    await expect(tab.getByText(count)).toBeVisible();
    await tab.goto("/settings");
    await button(tab, "Sign out").click();
    await expect(tab.getByRole("button", { name: "Sign in" })).toBeVisible();
  };
  // The tabs take turns. The second user must find nothing in either, not even in the tab where
  // the session was saved, and the first user must then find the one saved session in both.
  await look(other, "cleo@clinic.example", "You haven’t saved any sessions yet.");
  await look(page, "cleo@clinic.example", "You haven’t saved any sessions yet.");
  await look(other, "bo@clinic.example", "Translations: 1");
  await look(page, "bo@clinic.example", "Translations: 1");
});

test("each organization has a log of its own", async ({ page, control }) => {
  await signIn(page, "anna@clinic.example");
  // Chooses the user's own entry and not an organization. The same user later switches to a ward,
  // where this log must not appear.
  await page.getByText("Anna Berg", { exact: true }).click();
  await expect(page.getByRole("navigation")).toBeVisible();
  await speak(page, control, "Where does it hurt?", 101);
  await page.goto("/history");
  await expect(page.getByText("Where does it hurt?")).toBeVisible();

  await page.goto("/profile");
  await button(page, /^Change organization/).click();
  await page.getByText("Northside", { exact: true }).click();
  await page.getByText("North Ward", { exact: true }).click();
  await page.goto("/history");
  await expect(page.getByText("Nothing here yet", { exact: false })).toBeVisible();
});

test("an organization can switch the session log off or remove it", async ({ page, control }) => {
  await start(page, "max@east.example");
  await speak(page, control, "Where does it hurt?", 101);
  await page.goto("/history");
  await expect(page.getByText("Your organization has turned off the session log")).toBeVisible();
  await expect(page.getByText("Nothing here yet", { exact: false })).toBeVisible();
  await page.goto("/history-settings");
  // The switch is still shown here but can't be used; the patch below makes it disappear.
  await expect(page.getByRole("switch", { name: "Keep a session log" })).toBeDisabled();

  // Changes the stored organization while the user is signed in, hence the reload. The values are
  // the strings "true", not booleans.
  await control.patch("organizations", 4, {
    settings: [
      { name: "DisableSessionLogging", value: "true" },
      { name: "HideOptInFeatures", value: "true" },
    ],
  });
  await page.reload();
  await expect(page.getByRole("switch", { name: "Keep a session log" })).toHaveCount(0);
  await page.goto("/history-archive");
  await expect(page.getByText("You haven’t saved any sessions yet.")).toHaveCount(0);
});
