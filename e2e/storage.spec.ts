/*
 * Runs the app with a quota of one byte, with storage objects that throw, and with data in the
 * layouts of earlier versions. The quota and the throwing objects are put in place before the
 * first page load, so nothing is stored unnoticed. `speak` then creates a history entry by playing
 * a phrase, and later steps check that entry and the session. The update tests work the other way
 * round: they write an old record first and then let the app start with it.
 */
import { button } from "./button";
import { type Control, expect, type Page, test } from "./fixtures";
import { listen } from "./heardSounds";
import { openSettings } from "./openSettings";
import { signIn, typeSignIn } from "./signIn";
import { savedTexts, saveTexts } from "./storedSession";

// Devices without free storage, or where the app may store nothing at all.

const tabs = (page: Page) => page.getByRole("navigation");
const phrase = "Do you have pain in your back?";
const RECORDING = "es409n";

/** Plays a phrase. It must be heard even if its recording can't be stored. */
async function speak(page: Page, heard: () => Promise<string[]>) {
  await tabs(page).getByRole("button", { name: "Phrases" }).click();
  await page.getByRole("button", { name: /^Collection\. Body/ }).click();
  await page.getByRole("menuitem", { name: phrase, exact: true }).click();
  // Expects exactly one sound, so `heard` must be fresh, and made by `listen` with this recording.
  // The second playback shows that the sound remains available without being stored.
  await expect.poll(heard).toEqual([RECORDING]);
  await page.waitForTimeout(500);
  await button(page, "Play").click();
  await expect.poll(heard).toEqual([RECORDING, RECORDING]);
}

async function signOut(page: Page, control: Control) {
  await button(page, "Sign out").click();
  await expect(page.getByRole("button", { name: "Sign in" })).toBeVisible();
  const farewells = async () =>
    (await control.requests("POST", "/api/Account/Logout")).map(({ status }) => status);
  // Demands one logout that was answered, whatever its status, so a refusal by the server counts
  // as well.
  await expect.poll(farewells).toEqual([expect.any(Number)]);
}

test("a browser without free storage still works, and loses nothing", async ({
  page,
  control,
  baseURL,
}) => {
  const heard = await listen(page, control, [RECORDING]);
  const browser = await page.context().newCDPSession(page);
  const origin = new URL(baseURL!).origin;
  await browser.send("Storage.overrideQuotaForOrigin", { origin, quotaSize: 1 });
  // Signs in by typing, because `signIn` puts the tokens into the very storage that has no room
  // here.
  await typeSignIn(page, "bo@clinic.example");
  await expect(tabs(page)).toBeVisible();
  await speak(page, heard);
  expect(Object.keys(await savedTexts(page))).toEqual([]);

  await control.tokens({ expireAccess: true });
  // A full page load discards the page's memory. Session and entry must survive it although
  // nothing was found in the storage, and the expired token has to be renewed as well.
  await page.goto("/history");
  await expect(page.getByText(phrase)).toBeVisible();
  await page.getByRole("button", { name: "More actions for" }).click();
  await page.getByRole("dialog").getByText("Save session").click();
  await page.getByRole("alertdialog").getByRole("button", { name: "Save" }).click();
  await page.goto("/history-archive");
  await expect(page.getByText("Translations: 1")).toBeVisible();
  await page.goto("/settings");
  await signOut(page, control);
  await typeSignIn(page, "cleo@clinic.example");
  await expect(tabs(page)).toBeVisible();
  await page.goto("/history-archive");
  // The session that the first user saved must not appear for the second.
  await expect(page.getByText("You haven’t saved any sessions yet.")).toBeVisible();
});

test("entries that two tabs couldn't store are written once, and stay deleted", async ({
  page,
  context,
  control,
  baseURL,
}) => {
  const heard = await listen(page, control, [RECORDING]);
  const browser = await context.newCDPSession(page);
  const origin = new URL(baseURL!).origin;
  await browser.send("Storage.overrideQuotaForOrigin", { origin, quotaSize: 1 });
  await typeSignIn(page, "bo@clinic.example");
  await speak(page, heard);
  const other = await context.newPage();
  for (const tab of [page, other]) {
    await tab.goto("/history");
    await expect(tab.getByText(phrase)).toBeVisible();
  }
  await page.getByRole("button", { name: "More actions for" }).click();
  await page.getByRole("dialog").getByText("Delete").click();
  const confirm = page.getByRole("alertdialog").getByRole("button", { name: "Delete" });
  await expect(confirm).toBeVisible();
  // Without `quotaSize` the override ends. This comes just before the confirmation, so both tabs
  // still hold the unstored entry when storing becomes possible again.
  await browser.send("Storage.overrideQuotaForOrigin", { origin });
  await confirm.click();
  // Each tab retries every 15 seconds.
  await page.waitForTimeout(16_000);
  for (const tab of [page, other])
    await expect(tab.getByText("Nothing here yet", { exact: false })).toBeVisible();
  // If either tab wrote the deleted entry back, a key of one of these kinds would remain.
  const isEntry = (key: string) => key.includes("/days/") || key.includes("unfinished");
  expect(Object.keys(await savedTexts(page)).filter(isEntry)).toEqual([]);
});

test("without any storage the user can sign in, stays signed in when the token expires, and signs out", async ({
  page,
  control,
}) => {
  await page.addInitScript(() => {
    // The error comes from the mere access to the property, so even code that just looks whether a
    // storage exists meets it.
    const get = () => {
      throw new DOMException("Denied", "SecurityError");
    };
    for (const place of ["indexedDB", "localStorage", "sessionStorage"])
      Object.defineProperty(window, place, { get });
  });
  const heard = await listen(page, control, [RECORDING]);
  await typeSignIn(page, "bo@clinic.example");
  await expect(tabs(page)).toBeVisible();
  await speak(page, heard);
  await control.tokens({ expireAccess: true });
  // Moves by buttons, because a page load would discard what the page keeps in memory. The
  // library's content must appear although the token has just expired.
  await tabs(page).getByRole("button", { name: "Library" }).click();
  await expect(page.getByText("Ward list")).toBeVisible();
  await tabs(page).getByRole("button", { name: "Live translate" }).click();
  await openSettings(page);
  await signOut(page, control);
});

const createdAt = new Date().toISOString();
/**
 * The id also serves as the spoken text, so "Sit down" can be searched for on the history page.
 */
const said = (id: string) => ({
  id,
  createdAt,
  entries: [{ id, createdAt, direction: "hcpToPatient", speaker: "hcp", sourceText: id }],
});
const former = {
  settings: { userLocale: "en-US", activeTargetLocale: "ar-SA", hasEnteredApp: true },
  account: { userInfo: { id: "u2" } },
};

// The layouts differ: version 2 has no sessions, 17 keeps archived ones by id with a separate list
// of saved ids, and 28 keeps them in an array.
for (const [version, sessionLogging] of [
  [2, undefined],
  [
    17,
    {
      sessions: { a: said("Sit down") },
      savedSessionIds: ["b"],
      archivedSessions: { b: said("b") },
    },
  ],
  [28, { sessions: { a: said("Sit down") }, archivedSessions: [said("b")] }],
] as const)
  test(`an update from version ${version} keeps all data`, async ({ page }) => {
    await page.goto("/pages/faq");
    const state = { ...former, sessionLogging, _persist: { version, rehydrated: true } };
    // Each part is turned into text by itself and the whole once more. For version 2,
    // `sessionLogging` is undefined and therefore drops out of the record.
    const texts = Object.entries(state).map(([key, value]) => [key, JSON.stringify(value)]);
    await saveTexts(page, { "lumaro.state": JSON.stringify(Object.fromEntries(texts)) });
    await signIn(page, "bo@clinic.example");
    await expect(tabs(page)).toBeVisible();
    await page.goto("/library");
    // Arabic can be traced to "ar-SA" in the old settings, so they were taken over.
    await expect(button(page, /patient language: Arabic/i).first()).toBeVisible();
    await page.goto("/history");
    const found = sessionLogging ? "Sit down" : "Nothing here yet";
    await expect(page.getByText(found, { exact: false })).toBeVisible();
    await page.goto("/history-archive");
    const saved = sessionLogging ? "Translations: 1" : "You haven’t saved any sessions yet.";
    await expect(page.getByText(saved)).toBeVisible();
    // Once its content has been taken over, the old record must be gone.
    expect(Object.keys(await savedTexts(page))).not.toContain("lumaro.state");
  });
