/*
 * Drives the app in a browser to check how it loads its own texts, how a patient's language is
 * chosen and kept, and what a slow or failed request does to either. Tests queue the server's
 * behaviour through `control` before the action that triggers the request, then compare what the
 * page shows with the requests the server recorded. A rule queued too late would miss its request,
 * so the order of these steps matters. The picker tests start from a signed-in user whose patient
 * language is Spanish.
 */
import { type Control, expect, type Page, test } from "./fixtures";
import { signIn, typeSignIn } from "./signIn";
import { saveTexts } from "./storedSession";

const tab = (page: Page, name: string) =>
  page.getByRole("navigation").getByRole("button", { name, exact: true });
const language = (page: Page, code: string) => page.getByTestId(`language-option-${code}`);
const notice = (page: Page) => page.getByRole("alertdialog");
const texts = "/api/AppText/en-US";
const languages = "/api/Language/list/en-US";

/** Applies the rule to both lists that a first start needs. */
async function answerFirstStart(control: Control, rule: object) {
  for (const path of [texts, languages]) await control.next({ path, ...rule });
}

/**
 * Counts what reached the server, so a request aborted in the browser isn't included. Without a
 * culture, requests for every language count.
 */
const asked = async (control: Control, path: string, culture?: string) =>
  (await control.requests("GET", path)).filter(
    ({ query }) => !culture || query.cultureCode === culture,
  ).length;

/**
 * Relies on Spanish being the current patient language: the button that opens the picker is found
 * by that word. Several headings may say "Translate to", hence first().
 */
async function openPatientLanguages(page: Page) {
  await signIn(page, "bo@clinic.example");
  await expect(tab(page, "Library")).toBeVisible();
  await tab(page, "Library").click();
  await page.getByRole("button", { name: /Spanish/ }).click();
  await expect(page.getByRole("heading", { name: "Translate to" }).first()).toBeVisible();
}

test.describe("a first start", () => {
  test("waits for slow responses and sends each request once", async ({ page, control }) => {
    await answerFirstStart(control, { delayMs: 2500 });
    await page.goto("/");
    await expect(page.getByRole("button", { name: "Sign in" })).toBeVisible();
    expect([await asked(control, texts), await asked(control, languages)]).toEqual([1, 1]);
  });

  for (const [trouble, rule] of Object.entries({
    refusals: { status: 500 },
    "answers that end too early": { status: 200, body: '[{"name":"ok"' },
    "answers without anything usable": { status: 200, body: [null, {}, { id: 1 }] },
    "cut connections": { drop: true },
  })) {
    test(`reports ${trouble} once, and goes on when the notice is closed`, async ({
      page,
      control,
    }) => {
      // The rule covers four requests for each path, and the fifth is answered normally. That
      // gives the 4 + 1 = 5 requests expected for each path at the end.
      await answerFirstStart(control, { ...rule, times: 4 });
      await page.goto("/");
      await expect(notice(page)).toHaveCount(1);
      await notice(page).getByRole("button", { name: "OK" }).click();
      await expect(page.getByRole("button", { name: "Sign in" })).toBeVisible();
      await expect(notice(page)).toHaveCount(0);
      expect([await asked(control, texts), await asked(control, languages)]).toEqual([5, 5]);
    });
  }

  test("shows its built-in texts when the backend has none, and asks again at the next start", async ({
    page,
    control,
  }) => {
    await answerFirstStart(control, { status: 200, body: [] });
    await page.goto("/");
    await expect(page.getByRole("button", { name: "Sign in" })).toBeVisible();
    await page.goto("/app-language");
    await expect(language(page, "de-DE")).toBeVisible();
  });

  test("works with incomplete language records", async ({ page, control }) => {
    const body = [
      null,
      { id: 1, languageCode: "en-US", localized: true },
      { id: 4, languageCode: "de-DE", nativeName: "Deutsch", localized: true },
    ];
    await control.next({ path: languages, status: 200, body });
    await page.goto("/app-language");
    await expect(language(page, "de-DE")).toBeVisible();
  });

  test("continues automatically when the network returns", async ({ page, context, control }) => {
    // The page loads, and the network fails with the first request.
    await page.route("**/api/**", async (route) => {
      await context.setOffline(true);
      await route.abort("internetdisconnected");
    });
    await page.goto("/");
    await expect(notice(page)).toHaveCount(1);
    await expect(notice(page)).toContainText("internet connection");
    expect(await asked(control, texts)).toBe(0);

    // The handler has to go first. Otherwise the next API request would switch the network off
    // again.
    await page.unrouteAll();
    await context.setOffline(false);
    // Looked for while the notice is still open: the app has to go on without waiting for OK.
    await expect(page.getByText("Create free account")).toBeVisible();
    await notice(page).getByRole("button", { name: "OK" }).click();
    await expect(page.getByRole("button", { name: "Sign in" })).toBeVisible();
    await expect(notice(page)).toHaveCount(0);
  });
});

// Arabic takes three steps: row, dialect, gender. Focus is placed on each element directly; what
// is tested is that Enter works there.
test("the patient's language is chosen with dialect and gender, by keyboard only", async ({
  page,
  control,
}) => {
  await openPatientLanguages(page);
  await page.getByTestId("language-search").focus();
  await page.keyboard.type("arab");
  await expect(page.getByTestId("language-picker").getByRole("listitem")).toHaveCount(1);
  await language(page, "ar-SA").focus();
  await page.keyboard.press("Enter");

  // Escape closes the sheet and resets the row.
  await expect(page.getByTestId("language-dialect-ar-EG")).toBeVisible();
  await page.keyboard.press("Escape");
  await expect(page.getByTestId("language-dialect-ar-EG")).toHaveCount(0);
  await expect(language(page, "ar-SA")).not.toHaveAttribute("aria-selected", "true");

  await language(page, "ar-SA").focus();
  await page.keyboard.press("Enter");
  await page.getByTestId("language-dialect-ar-EG").focus();
  await page.keyboard.press("Enter");
  await page.getByTestId("language-gender-male").focus();
  // Row and dialect are chosen by now, but phrases may be fetched only once the gender completes
  // the choice.
  expect(await asked(control, "/api/phrase/app", "ar-SA")).toBe(0);
  await page.keyboard.press("Enter");

  await expect(page).toHaveURL("/library");
  await expect(page.getByRole("button", { name: /Arabic/ })).toBeVisible();
  expect(await asked(control, "/api/phrase/app", "ar-SA")).toBeGreaterThan(0);

  await page.reload();
  await page.getByRole("button", { name: "Choose patient language: Arabic" }).click();
  await expect(language(page, "ar-SA").first()).toHaveAttribute("aria-selected", "true");
  await language(page, "ar-SA").first().click();
  await expect(page.getByTestId("language-dialect-ar-EG")).toHaveAttribute("aria-selected", "true");
});

test("a patient language that can't be fetched leaves the old one selected", async ({
  page,
  control,
}) => {
  await openPatientLanguages(page);
  // Meant for the request that the next click causes. The second click on Swedish further down
  // finds the rule used up and succeeds.
  await control.next({ path: "/api/phrase/app", status: 500 });
  await language(page, "sv-SE").click();
  await expect(notice(page)).toHaveCount(1);
  await notice(page).getByRole("button", { name: "OK" }).click();
  await expect(language(page, "es-ES").first()).toHaveAttribute("aria-selected", "true");
  await expect(language(page, "sv-SE")).not.toHaveAttribute("aria-selected", "true");

  await language(page, "sv-SE").click();
  await expect(
    page.getByRole("button", { name: "Choose patient language: Swedish" }),
  ).toBeVisible();
});

test("the chosen gender stays when the language can't be fetched", async ({ page, control }) => {
  await openPatientLanguages(page);
  await control.next({ path: "/api/phrase/app", status: 500 });
  await language(page, "ar-SA").click();
  await page.getByTestId("language-dialect-ar-EG").click();
  await page.getByTestId("language-gender-male").click();
  await notice(page).getByRole("button", { name: "OK" }).click();
  // This loads the app anew, so the gender must have been stored despite the failure.
  await page.goto("/library/content-group-playlist?contentGroupId=13");
  await page.getByRole("menuitem", { name: "Are you tired?" }).first().click();
  // The language stayed Spanish because Arabic failed, but the gender chosen on the way applies:
  // "cansado" is the masculine form, "cansada" the feminine.
  await expect(page.getByText("¿Está cansado?")).toBeVisible();
});

test("a saved patient language is fetched once when it is selected again", async ({
  page,
  control,
}) => {
  await openPatientLanguages(page);
  await language(page, "de-DE").click();
  const present = page.getByRole("button", { name: "Choose patient language: German" });
  await expect(present).toBeVisible();
  // The address changes a moment later, and a reload depends on it.
  await expect(page).toHaveURL(/\/library$/);
  // Lets running requests end before the reload, which would cancel them.
  await page.waitForLoadState("networkidle");
  await page.reload();
  await present.click();
  await page.waitForLoadState("networkidle");
  // Taken after the traffic has settled, as the start itself may request Spanish phrases. From
  // here on one request is allowed: 2 before would mean 3 after.
  const before = await asked(control, "/api/phrase/app", "es-ES");
  await language(page, "es-ES").first().click();
  await page.getByTestId("language-gender-female").click();
  await expect(
    page.getByRole("button", { name: /^Choose patient language: .*Spanish/ }),
  ).toBeVisible();
  await page.waitForLoadState("networkidle");
  expect(await asked(control, "/api/phrase/app", "es-ES")).toBe(before + 1);
});

test("a new patient language requests only its own phrases and texts, and doesn't move the user to another screen", async ({
  page,
  control,
}) => {
  await openPatientLanguages(page);
  await page.waitForLoadState("networkidle");
  // Marks the end of the log so far; slice(before) later keeps just what the new language caused.
  const before = (await control.requests()).length;
  await control.next({ path: "/api/phrase/app", delayMs: 1500 });
  await language(page, "de-DE").click();
  await page.goBack();
  await expect(page).toHaveURL("/library");
  await expect(page.getByRole("button", { name: /German/ })).toBeVisible();
  // Leaves time for a navigation set off by the late response, which the second URL check would
  // catch.
  await page.waitForTimeout(1000);
  await expect(page).toHaveURL("/library");
  const sent = (await control.requests()).slice(before).map(({ path }) => path);
  // The library reloads the clinic's playlists whenever it is shown again, whatever the language.
  const isOwnMatter = (path: string) => path.startsWith("/api/") && !/\/playlist\//i.test(path);
  // Sorting makes the order of arrival irrelevant; capital letters come first, so AppText precedes
  // phrase. A second request for either, or one for Spanish, would fail the comparison.
  expect(sent.filter(isOwnMatter).sort()).toEqual(["/api/AppText/de-DE", "/api/phrase/app"]);
});

test("the first patient language is the one that the remote setting names", async ({
  page,
  control,
}) => {
  await control.flags({ onboarding_initial_target_language_code: "sv-SE" });
  await signIn(page, "bo@clinic.example");
  await tab(page, "Library").click();
  await expect(page.getByRole("button", { name: /Swedish/ })).toBeVisible();
});

test("a user who has to choose a patient language first then gets into the library", async ({
  page,
  control,
}) => {
  for (let id = 1; id <= 11; id++)
    await control.patch("languages", id, { capabilities: { machineTranslation: true } });
  await signIn(page, "bo@clinic.example");
  await tab(page, "Library").click();
  await expect(page.getByRole("heading", { name: "Translate to" }).first()).toBeVisible();
  await language(page, "de-DE").click();
  await expect(page).toHaveURL("/library");
  await expect(page.getByRole("button", { name: /German/ })).toBeVisible();
});

test("with saved phrases, a failure to update them isn't reported", async ({ page, control }) => {
  await signIn(page, "bo@clinic.example");
  await expect(tab(page, "Library")).toBeVisible();
  // Waits for both phrase requests of the start, so that the failing rule below can't catch one of
  // them.
  await expect.poll(() => asked(control, "/api/phrase/app")).toBe(2);
  await page.waitForTimeout(1000);
  await control.next({ path: "/api/phrase/app", status: 500, times: 9 });
  await page.reload();
  // More than 3 means at least two further requests after the reload, so failures have really
  // occurred before the absence of a notice is checked.
  await expect.poll(() => asked(control, "/api/phrase/app")).toBeGreaterThan(3);
  await page.waitForTimeout(1000);
  await expect(notice(page)).toHaveCount(0);
});

test("the app changes its language at once, and of two quick choices the last one wins", async ({
  page,
  control,
}) => {
  await page.goto("/app-language");
  await control.next({ path: "/api/AppText/fr-FR", delayMs: 1500 });
  // Both clicks run in one script, so no response and no repaint can come between them. Two
  // separate Playwright clicks would leave a gap.
  await language(page, "fr-FR").evaluate((row: HTMLElement) => {
    row.click();
    document.querySelector<HTMLElement>("[data-testid='language-option-de-DE']")!.click();
  });
  await expect(page.getByRole("button", { name: "Sign in [de-DE]" })).toBeVisible();
  // Longer than the 1500 ms by which French is delayed: its late texts must not replace the German
  // ones.
  await page.waitForTimeout(2000);
  await expect(page.getByRole("button", { name: "Sign in [de-DE]" })).toBeVisible();
  await page.goto("/");
  await expect(page.getByRole("button", { name: "Sign in [de-DE]" })).toBeVisible();
});

test("a search finds languages by either name among hundreds", async ({ page, control }) => {
  // Adds 300 languages, 100 to 399. The last has a name too long for one line and can be found by
  // number only through its native name.
  for (let id = 100; id < 400; id++) {
    const name =
      id === 399
        ? "Zaza of the Upper Valley with a name that takes more than a line on any phone"
        : `Tongue ${id}`;
    await control.patch("languages", id, {
      ...madeUp,
      id,
      languageCode: `x${id}-XX`,
      name,
      nativeName: `Ŝtona ${id}`,
    });
  }
  await openPatientLanguages(page);
  // The 300 added languages and 11 others.
  await expect(page.getByText("All languages (311)")).toBeVisible();
  const search = page.getByTestId("language-search");
  // The spaces around it and the swapped case, including Ŝ, must not matter, and the text occurs
  // in a native name only.
  await search.fill("  ŝTONA 399 ");
  await expect(page.getByTestId("language-picker").getByRole("listitem")).toHaveCount(1);
  await expect(language(page, "x399-XX")).toBeVisible();
  await search.fill("nobody speaks this");
  await expect(page.getByText("No languages found")).toBeVisible();
  await page.getByRole("button", { name: "Clear" }).click();
  await expect(page.getByText("Recently used")).toBeVisible();

  // The list reuses its rows in any order. Neither the keyboard nor a screen reader may notice that.
  for (const [typed, tenth] of [
    ["Tongue", 109],
    ["Tongue 3", 309],
    ["Tongue", 109],
  ] as const) {
    await search.fill(typed);
    // Matches count in document order, which is also the reading order. With "Tongue 3" the first
    // is 300, so the tenth, nth(9), is 309; going back to "Tongue" must restore 109.
    await expect(page.getByText(/^Tongue \d+$/).nth(9)).toHaveText(`Tongue ${tenth}`);
  }
  const rows: string[] = [];
  for (let step = 0; step < 100; step++) {
    await page.keyboard.press("Tab");
    const name = await page.evaluate(
      () => document.activeElement?.getAttribute("aria-label") ?? "",
    );
    if (/^Tongue \d+$/.test(name)) rows.push(name);
  }
  // Guards against an empty list, which would pass the comparison below.
  expect(rows.length).toBeGreaterThan(40);
  // The rows must follow one another without a gap or repeat from 100 on: the third one collected
  // has to be "Tongue 102".
  expect(rows).toEqual(rows.map((_, row) => `Tongue ${100 + row}`));
});

/**
 * Shared fields of the added languages. Declared below its use, which works because test bodies
 * run after the whole module has been evaluated.
 */
const madeUp = {
  localized: false,
  hasGender: false,
  capabilities: {
    verifiedPhrases: true,
    transcription: false,
    machineVoice: false,
    machineTranslation: false,
    smartSearch: false,
  },
  dialects: [],
};

test("another language is requested when the backend no longer has the patient's", async ({
  page,
  control,
}) => {
  await signIn(page, "bo@clinic.example");
  await tab(page, "Library").click();
  await expect(page.getByRole("button", { name: /Spanish/ })).toBeVisible();
  // Taken away after the user has started with Spanish, so the app remembers a language that the
  // next sign-in no longer finds in the list.
  await control.remove("languages", "es-ES");
  await page.goto("/pages/faq");
  await saveTexts(page, { "narvo.kvo.token": "", "narvo.kvo.refreshToken": "" });
  await typeSignIn(page, "bo@clinic.example");
  await tab(page, "Library").click();
  await expect(page.getByRole("heading", { name: "Translate to" }).first()).toBeVisible();
  await language(page, "fr-FR").click();
  await expect(page.getByRole("heading", { name: "Translate to" })).toHaveCount(0);
  await expect(page.getByRole("button", { name: /French/ })).toBeVisible();
});
