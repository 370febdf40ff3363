/*
 * Walks through the discovery feed and the lists behind it: collections, news and recently used
 * content. Tests find cards by their accessible names, and use lists of expected texts to check
 * number and order together. The server's record of requests shows which periods of news were
 * loaded, while delayed or failed replies reveal how the screen behaves in the meantime. Expected
 * dates are calculated back from today.
 */
import { button } from "./button";
import { type Control, expect, type Page, test } from "./fixtures";
import { signIn } from "./signIn";

const heading = (page: Page, name: string) => page.getByRole("heading", { name, exact: true });
const feed = (page: Page) => page.getByTestId("verified-phrases-browse");
/**
 * The position follows the order of the sections in the feed: 0 opens the selected collections, 1
 * the news, and 2 the recently used content once there is some.
 */
const viewAll = (page: Page, position: number) => button(page, "View all").nth(position);

async function open(page: Page, address = "/verified-phrases") {
  await signIn(page, "bo@clinic.example");
  await expect(button(page, "Library")).toBeVisible();
  await page.goto(address);
}

const day = 24 * 60 * 60 * 1000;
/** The requested windows of news, as the number of days that each goes back. */
const askedWindows = async (control: Control) =>
  (await control.requests("GET", "/api/contenthighlight/app")).map(({ query }) =>
    [query.startDate, query.endDate].map((date) =>
      date ? Math.round((Date.now() - Date.parse(date)) / day / 100) * 100 : undefined,
    ),
  );

test("the feed shows stored data at once, and doesn't move when newer content arrives", async ({
  page,
  control,
}) => {
  await open(page);
  await expect(button(page, "Emergency. First contact")).toBeVisible();
  await expect(button(page, "3 new phrases")).toBeVisible();
  await expect(feed(page).getByRole("heading")).toHaveText([
    "Selected collections",
    "Discover",
    "Verified phrases",
    "Made with our partners",
  ]);
  await expect(button(page, "City Hospital. 2 playlists. In cooperation")).toBeVisible();

  // Takes the label and the rectangle of each button, so a card that moves, grows, changes its
  // name or is added makes the lists differ.
  const places = () =>
    feed(page)
      .getByRole("button")
      .evaluateAll((cards) =>
        cards.map((card) => {
          const { x, y, width, height } = card.getBoundingClientRect();
          return [card.getAttribute("aria-label"), x, y, width, height];
        }),
      );
  const before = await places();
  // Holds the replies back for 1.5 seconds after the reload, so what is visible before that can't
  // come from them.
  for (const path of ["contentgroup", "contententrypoint", "contenthighlight"])
    await control.next({ path: `/api/${path}/app`, delayMs: 1500, times: 9 });
  await page.reload();
  await expect(button(page, "3 new phrases")).toBeVisible();
  expect(await places()).toEqual(before);
  // Longer than the delay, so the second comparison is made after the new content could have
  // arrived.
  await page.waitForTimeout(2500);
  expect(await places()).toEqual(before);
});

test("selected collections are opened, listed in full and copied", async ({ page }) => {
  await open(page);
  const card = button(page, "Collection. Pain. 4 phrases");
  await card.click();
  await expect(page).toHaveURL(/contentGroupId=12/);
  await page.goBack();
  // Holding the button down for 700 ms counts as a long press, which opens a dialog instead of the
  // collection.
  await card.click({ delay: 700 });
  await expect(page.getByRole("dialog")).toContainText("Pain");
  await page.keyboard.press("Escape");
  await expect(page.getByRole("dialog")).toHaveCount(0);

  await viewAll(page, 0).click();
  await expect(heading(page, "Selected collections")).toBeVisible();
  // The pattern picks entries by the end of their names and so leaves out other buttons on the
  // screen.
  await expect(page.getByRole("button", { name: / phrases$|, Collection$/ })).toHaveText([
    /^Pain/,
    /^Body/,
    /^Admission/,
    /^Night shift/,
    /^Emergency/,
  ]);
});

test("recently used content is listed with the newest first, also after a reload", async ({
  page,
}) => {
  // The playlist is used before the collection, so the collection "Pain" must come first in the
  // list.
  await open(page, "/library/content-group-playlist?contentGroupId=16");
  await page.getByRole("menuitem", { name: "Are you nervous?", exact: true }).click();
  await page.goto("/library/content-group-area?contentGroupId=12");
  await page.getByRole("menuitem", { name: "Where does it hurt?", exact: true }).click();
  await page.goto("/verified-phrases");
  await expect(heading(page, "Recently used")).toBeVisible();
  // The ending of the name sets these cards apart from other buttons in the feed.
  const cards = feed(page).getByRole("button", { name: /\. (Collection|Playlist by Lumaro)$/ });
  await expect(cards).toHaveText([/^Pain/, /^Night shift/]);
  await page.reload();
  await expect(cards).toHaveText([/^Pain/, /^Night shift/]);

  await viewAll(page, 2).click();
  await button(page, "Night shift, Playlist by Lumaro · 4 phrases").click();
  await expect(page).toHaveURL(/contentGroupId=16/);
});

test("older news loads window by window, and a failed request can be repeated", async ({
  page,
  control,
}) => {
  await open(page);
  await expect(button(page, "3 new phrases")).toBeVisible();
  // Remembers how many requests the feed has already made, so that later checks can skip them.
  const asked = (await askedWindows(control)).length;
  await control.next({ path: "/api/contenthighlight/app", status: 500 });
  await viewAll(page, 1).click();
  await expect(heading(page, "Discover")).toBeVisible();
  // The wheel scrolls what lies under the mouse, so the pointer is placed over the list first.
  await page.mouse.move(195, 500);
  await page.mouse.wheel(0, 5000);
  await button(page, "Try again").click();
  await page.mouse.wheel(0, 5000);
  const oldest = button(page, /^1 new phrase /);
  await expect(oldest).toBeVisible();
  // The oldest entry is about 400 days old, and its heading must show the year of that day.
  const year = new Date(Date.now() - 400 * day).getFullYear();
  await expect(
    page.getByRole("heading", { name: new RegExp(`^\\d+ \\w+ ${year}$`) }),
  ).toBeVisible();
  // The window from 200 to 100 days appears twice because its first request failed. The last one
  // has no start, so it takes in everything older than 200 days.
  expect((await askedWindows(control)).slice(asked)).toEqual([
    [200, 100],
    [200, 100],
    [300, 200],
    [undefined, 200],
  ]);
  await oldest.click();
  await expect(heading(page, "New phrases")).toBeVisible();

  // On a screen that fits all of it, the next window loads without scrolling.
  await page.setViewportSize({ width: 390, height: 2600 });
  await page.goto("/whats-new");
  // The four requests checked above are skipped. The new page starts with the latest 100 days and
  // must go on to the end by itself.
  await expect
    .poll(async () => (await askedWindows(control)).slice(asked + 4))
    .toEqual([
      [100, undefined],
      [200, 100],
      [300, 200],
      [undefined, 200],
    ]);
  await expect(oldest).toBeVisible();
});

test("new phrases are shown by collection and added to a playlist", async ({ page }) => {
  await open(page);
  await button(page, "3 new phrases").click();
  await expect(heading(page, "New phrases")).toBeVisible();
  const adders = button(page, /^Add to playlist: /);
  await expect(adders).toHaveCount(3);
  await page.getByRole("switch", { name: "Group by collection" }).click();
  // Folds up the group with two of the three phrases, which leaves one button for adding.
  await button(page, "Body. 2 new phrases").click();
  await expect(button(page, "Body. 2 new phrases")).toHaveAttribute("aria-expanded", "false");
  await expect(adders).toHaveCount(1);
  await button(page, "Add to playlist: Are you tired?").click();
  await expect(page.getByRole("dialog")).toContainText("Are you tired?");
});
