/*
 * Drives playlists in a browser: they are edited, copied, created, shared as text and removed, and
 * the last test walks through the tutorial. Most tests sign in through `open`; `control.patch`
 * sets stored data, and `control.next` makes a coming request slow, failing or unanswered. Several
 * tests leave a screen while a save or copy is still running, then wait for its end to see that it
 * doesn't move the user or overwrite their input. Requests are compared at the end to show what
 * was really sent.
 */
import { button } from "./button";
import { expect, type Page, test } from "./fixtures";
import { signIn } from "./signIn";

// The test that shares a playlist as text reads the clipboard back, which needs this permission.
test.use({ permissions: ["clipboard-read", "clipboard-write"] });

const dialog = (page: Page) => page.getByRole("alertdialog");
const phrase = (page: Page, text: string) =>
  page.getByRole("menuitem", { name: text, exact: true });

/** Cleo can change the playlists of her clinic, and has none of her own. */
async function open(page: Page, address: string, user = "cleo@clinic.example") {
  await signIn(page, user);
  await expect(page.getByRole("navigation").getByRole("button", { name: "Library" })).toBeVisible();
  await page.goto(address);
}

/**
 * `count` becomes part of the pattern for the button's name: "3 phrases" gives `^Ward list.*3
 * phrases`, which also waits for that number. Without it, any number will do.
 */
async function editWardList(page: Page, count = "") {
  await open(page, "/library");
  await button(page, new RegExp(`^Ward list.*${count}`)).click();
  await button(page, "Edit playlist").click();
}

test("editing changes nothing until it is saved, and keeps phrases that this language lacks or another device has added", async ({
  page,
  control,
}) => {
  // Triples the time limit, as this test goes through the editor, the icons and two saves.
  test.slow();
  // 106 exists in Spanish only.
  await control.patch("playlists", 41, { labels: [101, 106, 103, 102] });
  await editWardList(page, "3 phrases");
  // This name is given up with "Close". When the editor is opened again, it must show the stored
  // name.
  await page.getByLabel("Playlist name").fill("Given up");
  await button(page, "Close").click();
  await button(page, "Edit playlist").click();
  await expect(page.getByLabel("Playlist name")).toHaveValue("Ward list");
  const rows = page.getByRole("slider");
  // Four phrases are stored, but 106 has no row here. The editor has to remember it without
  // showing it.
  await expect(rows).toHaveCount(3);
  // The handles of the rows are sliders that can be moved by keyboard. "End" takes 101 to the last
  // place: 101, 103, 102 becomes 103, 102, 101.
  await rows.first().press("End");
  await expect(rows.last()).toHaveAccessibleName(/Where does it hurt\?$/);
  await button(page, "Remove: Are you tired?").click();
  // In a JavaScript replacement text, `$&` stands for the matched part. A name that contains it
  // shows whether names are used literally.
  await page.getByLabel("Playlist name").fill("Ward & $& list");
  await button(page, "Change icon").click();
  const icons = page.getByRole("radio");
  // With three icons in a row, down goes from index 0 to 3, and right from there to 4.
  await icons.first().press("ArrowDown");
  await page.keyboard.press("ArrowRight");
  // At this width there are three in a row.
  await expect(icons.nth(4)).toBeFocused();
  await expect(icons.nth(4)).toBeChecked();
  await page.getByRole("radio", { name: "Ear", exact: true }).press("Space");
  await button(page, "Done").click();

  const content = "/api/clinic/21/playlist/41/content";
  // The first save fails, and the editor must keep all changes for the second.
  await control.next({ method: "PUT", path: content, status: 500 });
  await button(page, "Save").click();
  await expect(page.getByText("Something went wrong. Please try again.")).toBeVisible();
  // Stands for another device that adds 107 between the two attempts, after the editor has loaded
  // the list.
  await control.patch("playlists", 41, { labels: [101, 106, 103, 102, 107] });
  await button(page, "Save").click();
  await expect(page.getByLabel("Playlist name")).toHaveCount(0);
  const saved = await control.requests("PUT", content);
  // The visible rows are 103 and 101 after the move and the removal of 102. The hidden 106 keeps
  // its second place, and 107, which the editor hadn't seen, follows at the end.
  expect(saved.at(-1)?.body).toEqual({ name: "Ward & $& list", labels: [103, 106, 101, 107] });
  // The icon is sent once, although "Save" was pressed twice.
  expect(await control.requests("POST", "/api/clinic/21/playlist/41/icon/3")).toHaveLength(1);
  await expect(button(page, /^Ward & \$& list/)).toBeVisible();
});

test("a user can leave during a slow save, and stays on the next screen when it ends", async ({
  page,
  control,
}) => {
  await editWardList(page);
  await page.getByLabel("Playlist name").fill("Slow list");
  const content = "/api/clinic/21/playlist/41/content";
  // Long enough for the loading overlay with its own "Close" button to appear, and for the user to
  // leave before the answer arrives.
  await control.next({ method: "PUT", path: content, delayMs: 12_000 });
  await button(page, "Save").click();
  // The editor's own "Close" button is covered by this one.
  await expect(button(page, "Close")).toHaveCount(2);
  // The last button belongs to the overlay. Closing it uncovers the editor, whose button is
  // pressed next.
  await button(page, "Close").last().click();
  await button(page, "Close").click();
  await expect(page.getByLabel("Playlist name")).toHaveCount(0);
  const address = page.url();
  await expect.poll(() => control.requests("PUT", content)).toHaveLength(1);
  // The address is compared only once, without waiting, so a late change of screen needs time to
  // happen first.
  await page.waitForTimeout(1500);
  expect(page.url()).toBe(address);
  await expect(button(page, "Edit playlist")).toBeVisible();
});

test("an editor that stays open during a slow save accepts further changes, and shows what was saved", async ({
  page,
  control,
}) => {
  test.slow();
  await open(page, "/library/playlist/edit?playlistId=41&isClinicPlaylist=true");
  const content = "/api/clinic/21/playlist/41/content";
  const name = page.getByLabel("Playlist name");
  // Starts a save and closes only the loading overlay, so the editor stays open with the save
  // still running. The delay has to be set before "Save" is pressed, and it applies to that one
  // request.
  const saveSlowly = async (text: string) => {
    await name.fill(text);
    await control.next({ method: "PUT", path: content, delayMs: 12_000 });
    await button(page, "Save").click();
    await expect(button(page, "Close")).toHaveCount(2);
    await button(page, "Close").last().click();
  };
  const savedNames = async () =>
    (await control.requests("PUT", content)).map(({ body }) => (body as { name: string }).name);

  await saveSlowly("Day");
  // The save ends while the icons are open. Going back must lead to the editor, with the saved
  // name in it.
  await button(page, "Change icon").click();
  await expect(page.getByRole("radio").first()).toBeVisible();
  await expect.poll(savedNames).toEqual(["Day"]);
  await page.waitForTimeout(1000);
  await page.goBack();
  await expect(name).toHaveValue("Day");

  await saveSlowly("Evening");
  // Typed while "Evening" is still being saved. The end of that save must not replace it with the
  // older name.
  await name.fill("Night");
  await expect.poll(savedNames).toEqual(["Day", "Evening"]);
  // Leaves time for the finished save to reach the field; without it, the check could pass too
  // early.
  await page.waitForTimeout(1000);
  await expect(name).toHaveValue("Night");
  // This save isn't delayed and the user stays, so the editor closes by itself.
  await button(page, "Save").click();
  await expect(name).toHaveCount(0);
  expect(await savedNames()).toEqual(["Day", "Evening", "Night"]);
});

test("a user who closes the sheet during a slow copy stays on their screen", async ({
  page,
  control,
}) => {
  // Used again at the end to show that the user is still on the same list.
  const address = "/library/content-group-playlist?contentGroupId=16";
  await open(page, address);
  await button(page, "Copy playlist").first().click();
  await page.getByTestId("playlist-destination-personal").click();
  await control.next({ method: "POST", path: "/api/Playlist", delayMs: 12_000 });
  await page.getByLabel("Playlist name").fill("Late");
  await page.keyboard.press("Enter");
  // Those of the list, the sheet and the loading overlay.
  await expect(button(page, "Close")).toHaveCount(3);
  // The overlay goes first, then the sheet below it, while the copy continues.
  await button(page, "Close").last().click();
  await button(page, "Close").last().click();
  await phrase(page, "Are you nervous?").click();
  await expect(page.getByText("Playlist copied")).toBeVisible();
  // The copy is reported, but its new playlist isn't opened, unlike for a user who waits for the
  // end.
  await expect(page).toHaveURL(address);
});

test("a phrase that is dropped at the last moment is saved, too, in a long playlist", async ({
  page,
  control,
}) => {
  // 27 phrases: 101, 103 and then 401 to 425.
  const labels = [101, 103, ...Array.from({ length: 25 }, (_, index) => 401 + index)];
  await control.patch("playlists", 41, { labels });
  await open(page, "/library/playlist/edit?playlistId=41&isClinicPlaylist=true");
  await expect(page.getByRole("slider")).toHaveCount(labels.length);
  // Both places are measured before the drag, because nothing may come between the release and the
  // press of "Save".
  const handle = (await page.getByRole("slider").first().boundingBox())!;
  const save = (await button(page, "Save").boundingBox())!;
  const x = handle.x + handle.width / 2;
  await page.mouse.move(x, handle.y + 24);
  await page.mouse.down();
  // Moves 76 pixels down in five steps, so the page receives movements in between and not just the
  // final position. The first row ends up below the second.
  await page.mouse.move(x, handle.y + 100, { steps: 5 });
  await page.mouse.up();
  // Pressed by coordinates, since a click on the locator would first wait until the button is
  // ready and stable, and give the drop time to settle.
  await page.mouse.click(save.x + save.width / 2, save.y + save.height / 2);
  await expect
    .poll(async () =>
      (await control.requests("PUT", "/api/clinic/21/playlist/41/content")).map(({ body }) => body),
    )
    .toEqual([{ name: "Ward list", labels: [103, 101, ...labels.slice(2)] }]);
});

test("a phrase is added to a new playlist, which is shared as text", async ({ page, control }) => {
  await open(page, "/library/content-group-playlist?contentGroupId=16");
  await phrase(page, "Are you nervous?").click();
  await button(page, "Add to playlist").click();
  await button(page, "Create playlist").click();
  // The playlist is created, but the app doesn't learn of it. It has to find the new one without
  // creating it again, hence the single request expected below.
  await control.next({ method: "POST", path: "/api/Playlist", loseAnswer: true });
  await page.getByLabel("Playlist name").fill("Evening");
  await page.keyboard.press("Enter");
  await button(page, /^Evening/).click();
  await expect(page.getByText("Added to Evening")).toBeVisible();
  expect(await control.requests("POST", "/api/Playlist")).toHaveLength(1);

  await page.getByRole("navigation").getByRole("button", { name: "Library" }).click();
  await button(page, /^Evening/).click();
  await expect(page.getByText("Your playlist", { exact: true })).toBeVisible();
  await button(page, "Copy to clipboard").click();
  // The text consists of the phrase, its translation and an empty line. The pattern leaves the
  // ending of "nervios" open, so either gender fits.
  await expect
    .poll(() => page.evaluate(() => navigator.clipboard.readText()))
    .toMatch(/^Are you nervous\?\n¿.*nervios.*\?\n\n$/);
});

test("a playlist gets a picture and is removed", async ({ page, control }) => {
  await control.patch("playlists", 900, { name: "Evening", labels: [101], userId: "u3" });
  await open(page, "/library/playlist?playlistId=900");
  await button(page, "Change icon").first().click();
  await page.getByRole("radio", { name: "Heart", exact: true }).click();
  await button(page, "Done").click();
  await expect.poll(() => control.requests("POST", "/api/playlist/900/icon/4")).toHaveLength(1);

  await button(page, "Playlist options").click();
  await button(page, "Remove playlist").click();
  await expect(dialog(page)).toContainText("Remove Evening?");
  await dialog(page).getByRole("button", { name: "OK" }).click();
  await expect(page.getByText("Playlist removed")).toBeVisible();
  // The removed playlist has no screen any more, so the user is taken back to the library.
  await expect(page).toHaveURL(/\/library$/);
  await expect(button(page, /^Evening/)).toHaveCount(0);
});

test("a removed playlist leaves no error in the tab where it was open", async ({ page }) => {
  // This user has to choose twice before the navigation appears, so `open`, which waits for it
  // right after signing in, can't be used.
  await signIn(page, "anna@clinic.example");
  await page.getByText("Northside").click();
  await page.getByText("North Ward").click();
  await expect(page.getByRole("navigation")).toBeVisible();
  // Opened under "Phrases", while the removal leads to the library. The first tab must then show
  // its start screen and not return to the removed playlist.
  await page.goto("/verified-phrases/playlist?playlistId=31");
  await button(page, "Playlist options").click();
  await button(page, "Remove playlist").click();
  await dialog(page).getByRole("button", { name: "OK" }).click();
  await expect(page).toHaveURL(/\/library$/);
  await page.getByRole("navigation").getByRole("button", { name: "Phrases" }).click();
  await expect(page).toHaveURL(/\/verified-phrases$/);
  await expect(page.getByText("Selected collections")).toBeVisible();
});

test("a typed name is kept when the phone is rotated", async ({ page }) => {
  await page.setViewportSize({ width: 390, height: 844 });
  await open(page, "/library", "bo@clinic.example");
  await button(page, "Create playlist").first().click();
  const name = page.getByLabel("Playlist name");
  await name.fill("Night round");
  // Width and height are swapped. The sheet has to fit the low screen with its button in view and
  // must not lose the text.
  await page.setViewportSize({ width: 844, height: 390 });
  await expect(button(page, "Create playlist").last()).toBeInViewport();
  await expect(name).toHaveValue("Night round");
});

test("a collection is copied for the clinic by a user with the most playlists possible", async ({
  page,
  control,
}) => {
  test.slow();
  await open(page, "/library/content-group-area?contentGroupId=12", "max@east.example");
  // Waits for the suggested name, which is that of the collection, before Enter confirms it.
  const copy = async (destination: string) => {
    await button(page, "Copy playlist").first().click();
    await page.getByTestId(`playlist-destination-${destination}`).click();
    await expect(page.getByLabel("Playlist name")).toHaveValue("Pain");
    await page.keyboard.press("Enter");
  };
  await copy("personal");
  await expect(dialog(page)).toContainText("You’ve reached the limit");
  await dialog(page).getByRole("button", { name: "OK" }).click();
  // The limit is noticed before anything is sent. The sheet is still open and is closed before the
  // next attempt.
  expect(await control.requests("POST", "/api/Playlist")).toEqual([]);
  await button(page, "Close").last().click();

  await copy("clinic");
  await expect(page.getByText("Playlist copied")).toBeVisible();
  // A user who waits for the copy is taken to the new playlist.
  await expect(page).toHaveURL(/\/library\/playlist\?playlistId=\d+/);
  const [made] = await control.requests("POST", "/api/clinic/24/playlist");
  expect(made?.body).toMatchObject({ name: "Pain", originalContentGroupId: 12 });

  // From one playlist to another: the clinic's playlists don't count towards the user's fifty.
  await button(page, "Pain").click();
  await button(page, /^East list/).click();
  await expect(button(page, "East list")).toBeVisible();
});

test("a user who can't change the clinic's playlists can still use them, and star others", async ({
  page,
  control,
}) => {
  await open(page, "/library", "bo@clinic.example");
  await button(page, /^Ward list/).click();
  await expect(phrase(page, "Where does it hurt?")).toBeVisible();
  await expect(button(page, "Copy to clipboard")).toBeVisible();
  await expect(button(page, "Edit playlist")).toHaveCount(0);
  await expect(button(page, "Change icon")).toHaveCount(0);
  // The address of the editor can be entered directly, and must not offer "Save" to this user
  // either.
  await page.goto("/library/playlist/edit?playlistId=41&isClinicPlaylist=true");
  await expect(button(page, "Save")).toHaveCount(0);

  await page.goto("/library/content-group-branch?contentGroupId=11");
  // Held for 700 ms, the press opens the options of the collection instead of the collection
  // itself.
  await button(page, /^Pain/).click({ delay: 700 });
  await control.next({ method: "POST", path: "/api/user/library", loseAnswer: true });
  await button(page, "Add to your library").click();
  await expect(page.getByText("Added to your library")).toBeVisible();
  // Although the answer was lost, the request isn't repeated, and the page still reports success.
  await expect
    .poll(async () => (await control.requests("POST", "/api/user/library")).map(({ body }) => body))
    .toEqual([{ contentGroupId: 12 }]);
});

test("the tutorial ends when a first phrase has played", async ({ page }) => {
  await open(page, "/list-tutorial");
  await button(page, "Continue").click();
  // Stays disabled until a list is chosen in the next step.
  await expect(button(page, "Continue")).toBeDisabled();
  await button(page, /^Night shift/).click();
  await button(page, "Continue").click();
  await phrase(page, "Are you nervous?").click();
  await expect(page.getByText("Well done!")).toBeVisible();
  await button(page, "Keep exploring").click();
  await phrase(page, "Do you have pain?").click();
  await expect(button(page, "Pause")).toBeVisible();
  // Waits for the end of the second playback, the moment at which the praise could wrongly appear
  // again.
  await expect(button(page, "Pause")).toHaveCount(0);
  await expect(page.getByText("Well done!")).toHaveCount(0);
  await button(page, "Leave demo").last().click();
  await expect(page.getByRole("navigation").getByRole("button", { name: "Library" })).toBeVisible();
});
