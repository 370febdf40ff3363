/*
 * Types into the searches for verified phrases, playlists and the library, and compares the
 * results on screen with the requests that reached the backend. openSearch brings a signed-in user
 * to the focused search field, from where most tests start. The helpers that list requests show
 * when the app asked the server, when it reused an earlier answer and when it found phrases on the
 * device. Faults and language settings are put in place before the search they should affect, and
 * mostly before the sign-in.
 */
import { button } from "./button";
import { type Control, expect, type Page, test } from "./fixtures";
import { signIn } from "./signIn";

const phrase = (page: Page, text: string) =>
  page.getByRole("menuitem", { name: text, exact: true });
const field = (page: Page) => page.getByTestId("verified-search-input");
/**
 * Restricted to the results, so that a button of the same name elsewhere on the page isn't taken
 * for a filter.
 */
const pill = (page: Page, name: string) =>
  page.getByTestId("verified-search-results").getByRole("button", { name, exact: true });
const rows = (page: Page) => page.getByTestId("verified-search-results").getByRole("menuitem");

/**
 * Counts both paths a search can take. The pattern is anchored, so "/api/search" counts, but a
 * longer path such as "/api/search/x" doesn't.
 */
const searches = async (control: Control) =>
  (await control.requests("GET")).filter(({ path }) => /^\/(api\/search|search-v1)$/i.test(path));
const askedFor = async (control: Control) => (await searches(control)).map(({ query }) => query.s);

async function openSearch(page: Page, user = "bo@clinic.example") {
  await signIn(page, user);
  // Shows that the sign-in is complete; going to another page earlier could interrupt it.
  await expect(button(page, "Library")).toBeVisible();
  await page.goto("/verified-phrases");
  await button(page, "Search phrases").click();
  await expect(field(page)).toBeFocused();
}

test("the search starts when typing pauses, and a repeated text needs no request", async ({
  page,
  control,
}) => {
  await openSearch(page);
  await expect(page.getByText("Find the right words")).toBeVisible();
  // Twelve characters, 30 ms apart, take about a third of a second. A single request with the full
  // text proves that the gaps between keys didn't count as pauses.
  await field(page).pressSequentially("pain in your", { delay: 30 });
  await expect(phrase(page, "Do you have pain in your arm?")).toBeVisible();
  expect(await askedFor(control)).toEqual(["pain in your"]);

  await field(page).fill("tired");
  await expect(phrase(page, "Are you tired?")).toBeVisible();
  await expect(phrase(page, "Do you have pain in your arm?")).toHaveCount(0);
  await field(page).fill("PAIN IN YOUR");
  await expect(phrase(page, "Do you have pain in your arm?")).toBeVisible();
  // The list hasn't grown for "PAIN IN YOUR": apart from its case it equals the first text, whose
  // results are used again.
  expect(await askedFor(control)).toEqual(["pain in your", "tired"]);

  // Returning from a result restores the search.
  await field(page).fill("pain");
  // Matches the start of the name only, because more text follows the comma.
  const group = button(page, /^Pain, /);
  await group.hover();
  const top = (await group.boundingBox())!.y;
  await page.mouse.wheel(0, 60);
  // Scrolling down by 60 px moves the group up by as much: from y = 400, say, to 340. Only y is
  // compared, and it is polled because the wheel call doesn't wait for the scrolling to end.
  const scrolled = expect.objectContaining({ y: top - 60 });
  await expect.poll(() => group.boundingBox()).toEqual(scrolled);
  await group.click();
  await expect(page).toHaveURL(/contentGroupId=12/);
  await page.goBack();
  await expect(field(page)).toHaveValue("pain");
  await expect(phrase(page, "Do you have pain?")).toBeVisible();
  // Not polled, unlike before: by the time the phrase is visible again, the scroll position has to
  // be restored as well.
  expect(await group.boundingBox()).toEqual(scrolled);
  await button(page, "Cancel").click();
  await expect(button(page, "Search phrases")).toBeVisible();
  await expect(field(page)).toHaveValue("");
});

test("collections are listed among the phrases, and pills filter by kind", async ({ page }) => {
  await openSearch(page);
  await field(page).fill("pain");
  const group = button(page, /^Pain, /);
  await expect(group).toBeVisible();
  await expect(phrase(page, "Do you have pain?")).toBeVisible();
  // Starting from Cancel, a single Tab must reach the first pill, which fixes the keyboard order
  // as well as the use of Enter.
  await button(page, "Cancel").focus();
  await page.keyboard.press("Tab");
  await expect(pill(page, "Phrases")).toBeFocused();
  await page.keyboard.press("Enter");
  await expect(group).toHaveCount(0);
  await expect(phrase(page, "Do you have pain?")).toBeVisible();
  await pill(page, "Collections").click();
  await expect(group).toBeVisible();
  await expect(phrase(page, "Do you have pain?")).toHaveCount(0);
  // The filter stays for the next text, and the other kind is offered.
  await field(page).fill("tired");
  await expect(page.getByText("No results for “tired”")).toBeVisible();
  await expect(pill(page, "Collections")).toHaveCount(0);
  await pill(page, "Phrases").click();
  await expect(phrase(page, "Are you tired?")).toBeVisible();
  // In a replacement string for String.replace, "$&" stands for the matched text, and
  // "%search_term%" has the form of a placeholder. Both have to come out in the message exactly as
  // typed.
  await field(page).fill("$& %search_term%");
  await expect(page.getByText("No results for “$& %search_term%”")).toBeVisible();
});

test("in a language without smart search, misspelt words are found on the device", async ({
  page,
  control,
}) => {
  // Patched before the sign-in, so that the app reads the changed language from the start. The
  // other capabilities stay on, which leaves smart search as the only one missing.
  await control.patch("languages", 1, {
    capabilities: {
      verifiedPhrases: true,
      transcription: true,
      machineVoice: true,
      machineTranslation: true,
      smartSearch: false,
    },
  });
  await openSearch(page);
  await field(page).fill("wher does it hutr");
  await expect(rows(page).first()).toHaveAccessibleName("Where does it hurt?");
  // An empty list shows that the misspelt words were matched without asking the server, not that a
  // request failed first.
  expect(await searches(control)).toEqual([]);
});

test.describe("the device finds phrases by itself when the search service", () => {
  const path = "/api/search";
  // Each entry becomes a test of its own, named by its first element. "as const" keeps the pairs
  // as tuples, so that the rule isn't typed as a possible string.
  for (const [what, rule] of [
    ["fails", { status: 500 }],
    ["is gone", { drop: true }],
    ["answers with nonsense", { body: { results: "none" } }],
    ["is slow", { delayMs: 8000 }],
  ] as const)
    test(what, async ({ page, control }) => {
      await control.next({ path, times: 5, ...rule });
      // Both paths get the same fault; otherwise a working one could hide that the device didn't
      // find the phrase itself.
      await control.next({ path: "/search-v1", times: 5, ...rule });
      await openSearch(page);
      await field(page).fill("are you tierd");
      await expect(rows(page).first()).toHaveAccessibleName("Are you tired?");
      // One entry for both paths together: the failed search is neither repeated nor sent to the
      // other path.
      expect(await askedFor(control)).toEqual(["are you tierd"]);
    });

  test("a late response never replaces a newer search", async ({ page, control }) => {
    // Applies once, so "pain" is answered after 1.5 seconds and "tired" without delay.
    await control.next({ path, times: 1, delayMs: 1500 });
    await openSearch(page);
    await field(page).fill("pain");
    // The next text may only be typed once this request is out. Otherwise "pain" might never be
    // sent, and there would be no late response to ignore.
    await expect.poll(() => askedFor(control)).toEqual(["pain"]);
    await field(page).fill("tired");
    await expect(phrase(page, "Are you tired?")).toBeVisible();
    // By the end of this wait the delayed answer has had its full 1.5 seconds, so the checks below
    // see the list after it could have done harm.
    await page.waitForTimeout(1500);
    await expect(phrase(page, "Are you tired?")).toBeVisible();
    await expect(phrase(page, "Do you have pain?")).toHaveCount(0);
  });
});

test("recently opened results are listed after a reload, until they are cleared", async ({
  page,
}) => {
  await openSearch(page);
  await field(page).fill("pain");
  await phrase(page, "Do you have pain?").click();
  // A phrase opens in place, while a collection opens a page of its own, hence the step back
  // further down. Both kinds have to be remembered.
  await expect(phrase(page, "Do you have pain?")).toHaveAttribute("aria-expanded", "true");
  await button(page, /^Pain, /).click();
  await expect(page).toHaveURL(/contentGroupId=12/);
  await page.goBack();
  // Going back restores the text "pain", and recent results are listed only while the field is
  // empty.
  await field(page).fill("");
  await expect(page.getByRole("heading", { name: "Recent searches" })).toBeVisible();

  await page.reload();
  await button(page, "Search phrases").click();
  const results = page.getByTestId("verified-search-results");
  await expect(results.getByRole("button", { name: /^Pain, / })).toBeVisible();
  await phrase(page, "Do you have pain?").click();
  await expect(results.getByText("¿Está dolorida?")).toBeVisible();
  await button(page, "Clear recent searches").click();
  await expect(page.getByText("Find the right words")).toBeVisible();
});

test("phrases are searched for a playlist, and added to it", async ({ page, control }) => {
  await signIn(page, "cleo@clinic.example");
  await button(page, "Library").click();
  await button(page, /^Ward list/).click();
  await button(page, "Add phrases").click();
  await expect(page.getByText("Editing Ward list")).toBeVisible();
  // Before any text is typed, there are collections to browse.
  await expect(button(page, /^Admission, /)).toBeVisible();
  await page.getByTestId("phrase-search-input").fill("tired");
  await button(page, /: Are you tired\?$/).click();
  await expect(button(page, "Remove: Are you tired?")).toBeVisible();
  // Polled because the button can change before the playlist is saved. The pattern accepts POST or
  // PUT, and any path with "clinic" somewhere before "playlist".
  await expect
    .poll(async () => (await control.requests()).map(({ method, path }) => `${method} ${path}`))
    .toContainEqual(expect.stringMatching(/^(POST|PUT) .*clinic.*playlist/i));
  await button(page, "Done").click();
  await expect(phrase(page, "Are you tired?")).toBeVisible();
});

test("the survey appears among many phrases, takes a reason, and then pauses", async ({
  page,
  control,
}) => {
  await openSearch(page);
  await field(page).fill("pain in your");
  await pill(page, "Phrases").click();
  const question = page.getByText("Are these results helpful?");
  // The pointer has to be over the list for the wheel to scroll it. Index 8 also requires at least
  // nine phrases.
  await rows(page).nth(8).hover();
  await page.mouse.wheel(0, 700);
  await expect(question).toBeVisible();
  await button(page, "What could be better?").click();

  const sheet = page.getByRole("dialog");
  await sheet.getByRole("button", { name: "Too many results" }).click();
  // Looks at the other question and comes back, to show that the reason chosen first is still
  // selected.
  await sheet.getByRole("button", { name: "What did you like?" }).click();
  await expect(sheet.getByRole("button", { name: "It was fast" })).toBeVisible();
  await sheet.getByRole("button", { name: "What could be better?" }).click();
  await expect(sheet.getByRole("button", { name: "Too many results" })).toHaveAttribute(
    "aria-pressed",
    "true",
  );
  await sheet.getByRole("button", { name: "Something else" }).click();
  await sheet.getByRole("textbox").fill("Sort them by place");
  await sheet.getByRole("button", { name: "Send" }).click();
  await expect(sheet).toHaveCount(0);
  // Exactly one feedback is allowed, though its body may hold further fields. The sentiment
  // belongs to the question that was open on sending, and the pills hold both chosen reasons.
  await expect
    .poll(async () => (await control.requests("POST", "/api/Feedback")).map(({ body }) => body))
    .toMatchObject([
      {
        message: "Sort them by place",
        label: "SEARCH_SURVEY",
        pills: ["too_many_results", "other"],
        sentiment: "negative",
        searchQuery: "pain in your",
      },
    ]);
  await expect(page.getByText("Thank you for your feedback!")).toBeVisible();
  await expect(question).toHaveCount(0);
});

test("the library's search lists the user's own playlists first", async ({ page }) => {
  await signIn(page, "anna@clinic.example");
  await page.getByText("Northside").click();
  await page.getByText("South Ward").click();
  await expect(button(page, "Library")).toBeVisible();
  await page.goto("/library");
  await button(page, "Search").click();
  await page.getByTestId("library-search-input").fill("night");
  const results = page.getByTestId("library-search-results");
  // The escaped dot matters: a plain one would match the space in "Night shift" too, and the
  // locator would find two buttons.
  await expect(results.getByRole("button", { name: /^Night\./ })).toBeVisible();
  await expect(results.getByRole("button", { name: /^Night shift/ })).toBeVisible();
  await results.getByRole("button", { name: /^Night\./ }).click();
  await expect(page).toHaveURL(/playlistId=32/);
});
