/*
 * Checks the library screen: which playlists appear in the user's and the clinic's sections, how
 * rows and cards are put in a new order, and who may do that. Tests sign in, wait until a section
 * has loaded, and start the sorting mode through the "Customize" sheet; after that, the position
 * of a drag handle stands for the position of its playlist. The order on screen is then compared
 * with the id lists the server received.
 */
import { type Control, expect, type Page, test } from "./fixtures";
import { signIn } from "./signIn";

const button = (page: Page, name: string | RegExp) => page.getByRole("button", { name });
const handles = (page: Page) => page.getByRole("slider", { name: /^Change order: / });

/** The names in one section, from top to bottom. */
const listsOf = (page: Page, section: string) =>
  page
    .getByTestId("library-section")
    .filter({ has: page.getByRole("heading", { name: section, exact: true }) })
    .getByRole("button", { name: /· \d+ phrase/ })
    .evaluateAll((rows) => rows.map((row) => row.getAttribute("aria-label")!.split(". ")[0]));

/**
 * The places are menu items to pick after signing in, in this order; with none given the loop does
 * nothing. Returning means that the clinic's heading is visible, not that a playlist has loaded.
 */
async function open(page: Page, user: string, ...places: string[]) {
  await signIn(page, user);
  for (const place of places) await page.getByRole("menuitem", { name: place }).click();
  await page.getByRole("navigation").getByRole("button", { name: "Library" }).click();
  await expect(page.getByRole("heading", { name: "Clinic playlists" })).toBeVisible();
}
async function openAsAnna(page: Page) {
  await open(page, "anna@clinic.example", "Northside", "North Ward");
  // The clinic's lists may load first, and the first "Customize" would be theirs.
  await expect(button(page, /^Admission\./)).toBeVisible();
}

async function startSorting(page: Page) {
  // first() takes the user's own section, provided its playlists are on screen already.
  await button(page, "Customize").first().click();
  await page.getByRole("dialog").getByText("Change order").click();
  await expect(handles(page).first()).toBeVisible();
  // While the sheet closes it still covers the list.
  await expect(page.getByRole("dialog")).toHaveCount(0);
}

/** Drags by mouse, from the middle of an element by this distance. */
async function drag(page: Page, name: string, x: number, y: number) {
  // boundingBox gives null for an element that isn't visible, and raw mouse moves neither wait nor
  // scroll. The handle must therefore be on screen and uncovered when this is called.
  const box = (await page.getByRole("slider", { name: `Change order: ${name}` }).boundingBox())!;
  const [left, top] = [box.x + box.width / 2, box.y + box.height / 2];
  await page.mouse.move(left, top);
  await page.mouse.down();
  // Goes halfway first and in small steps, so the page sees a movement and not one jump. For 50
  // down that is 25, then 50 from the start.
  await page.mouse.move(left + x / 2, top + y / 2, { steps: 4 });
  await page.mouse.move(left + x, top + y, { steps: 4 });
  await page.mouse.up();
}

const sentOrders = async (control: Control) =>
  (await control.requests("PUT", "/api/user/library/reorder")).map(
    ({ body }) => (body as { userLibraryItemIds: number[] }).userLibraryItemIds,
  );

test("the library lists the playlists of the user and the clinic, opens them, and loads at once", async ({
  page,
  control,
}) => {
  await openAsAnna(page);
  const own = ["Admission", "Morning round", "Night"];
  await expect.poll(() => listsOf(page, "Your playlists")).toEqual(own);
  expect(await listsOf(page, "Clinic playlists")).toEqual(["Ward list", "Discharge"]);
  await button(page, /^Admission\./).click();
  await expect(page).toHaveURL(/content-group-playlist\?contentGroupId=13/);
  await page.goBack();
  await button(page, /^Ward list\./).click();
  await expect(page).toHaveURL(/playlistId=41/);

  // The stored library needs no response.
  await page.goto("/library");
  await expect.poll(() => listsOf(page, "Your playlists")).toEqual(own);
  // Holds the response to the coming reload back for 20 seconds, so rows that appear sooner can't
  // come from it.
  await control.next({ path: "/api/user/library", method: "GET", delayMs: 20_000 });
  await page.reload();
  await expect.poll(() => listsOf(page, "Your playlists")).toEqual(own);
});

test("rows are sorted by mouse and keyboard, and keep their order", async ({ page, control }) => {
  await openAsAnna(page);
  await startSorting(page);
  await drag(page, "Admission", 0, 50);
  await expect(handles(page).nth(1)).toHaveAccessibleName("Change order: Admission");
  // The keyboard moves the row on from where the mouse left it: index 0 to 1 by the drag, 1 to 2
  // by the key.
  await handles(page).nth(1).press("ArrowDown");
  await expect(handles(page).nth(2)).toHaveAccessibleName("Change order: Admission");
  // Focus has to travel with the row, or a second key press would move another one.
  await expect(handles(page).nth(2)).toBeFocused();
  // The response gets lost. The order is saved all the same, so nothing is reported.
  await control.next({ path: "/api/user/library/reorder", method: "PUT", loseAnswer: true });
  await button(page, "Save").click();
  const order = ["Morning round", "Night", "Admission"];
  await expect.poll(() => listsOf(page, "Your playlists")).toEqual(order);
  // An entry whose content is missing keeps its place.
  const sent = [52, 53, 51, 54];
  // Admission is 51 and now comes third, before 54. The same list arrives twice because the app
  // repeats a request whose response was lost.
  await expect.poll(() => sentOrders(control)).toEqual([sent, sent]);
  await page.reload();
  await expect.poll(() => listsOf(page, "Your playlists")).toEqual(order);
});

test("cards return to their places when their new order is refused", async ({ page, control }) => {
  await openAsAnna(page);
  await button(page, "Customize").first().click();
  await page.getByTestId("library-display-mode-toggle").click();
  const cards = page.getByTestId("library-sections").getByRole("button", {
    name: /^(Admission|Morning round|Night)$/,
  });
  await expect(cards).toHaveText(["Admission", "Morning round", "Night"]);
  await startSorting(page);
  await control.next({ path: "/api/user/library/reorder", method: "PUT", status: 500 });
  await drag(page, "Admission", 121, 0);
  await expect(handles(page).nth(1)).toHaveAccessibleName("Change order: Admission");
  // A tap on any card ends the sorting, unless it may be the end of the drag.
  await page.waitForTimeout(300);
  await handles(page).nth(2).click({ delay: 50 });
  await expect(page.getByRole("alert").or(page.getByRole("status")).first()).toContainText(
    /try again/i,
  );
  await expect(handles(page)).toHaveCount(0);
  await expect(cards).toHaveText(["Admission", "Morning round", "Night"]);
  // A refusal is final: unlike the lost response in the test before, it isn't followed by a second
  // request.
  expect(await sentOrders(control)).toHaveLength(1);
});

test("only administrators can change what a clinic shares", async ({ page }) => {
  await open(page, "bo@clinic.example");
  await expect.poll(() => listsOf(page, "Clinic playlists")).toEqual(["Ward list", "Discharge"]);
  const clinic = page.getByTestId("library-section").last();
  await expect(clinic.getByRole("button", { name: "Create playlist" })).toHaveCount(0);
  await clinic.getByRole("button", { name: "Customize" }).click();
  await expect(
    page.getByRole("dialog").getByRole("button", { name: "Change order" }),
  ).toBeDisabled();
});
