/*
 * Drives the phrase lists of the library in a browser: phrases are opened, played, translated,
 * shown large, put into playlists and searched. Most tests sign in through `open`, act on elements
 * found by role and name, and compare what the page shows with the requests that `control`
 * reports. Replies are prepared through `control` before the step that needs them. Where a request
 * may come later than the change on the page, the check polls.
 */
import { button } from "./button";
import { type Control, expect, type Page, test } from "./fixtures";
import { signIn } from "./signIn";

/**
 * The match is exact because a name is otherwise found by any part of it: "pain" would also match
 * the row "No pain".
 */
const phrase = (page: Page, text: string) =>
  page.getByRole("menuitem", { name: text, exact: true });
/**
 * Questions and warnings have the role "alertdialog". Pictures and the full screen use "dialog",
 * so the two lookups don't find each other's elements.
 */
const dialog = (page: Page) => page.getByRole("alertdialog");

/**
 * `goto` loads the document anew, so the wait for the Library button makes sure that signing in
 * has finished before the page is replaced.
 */
async function open(page: Page, address: string, user = "bo@clinic.example") {
  await signIn(page, user);
  await expect(page.getByRole("navigation").getByRole("button", { name: "Library" })).toBeVisible();
  await page.goto(address);
}

/**
 * Has a query already, so a test can append `&addToPlaylistId=700` to it.
 */
const pain = "/library/content-group-area?contentGroupId=12";
const nightShift = "/library/content-group-playlist?contentGroupId=16";
const admission = "/library/content-group-playlist?contentGroupId=13";

/** The requested recordings, such as "es-ES 101 Neutral". */
const askedSounds = async (control: Control) =>
  (await control.requests("GET")).flatMap(({ path, query }) => {
    // A path that doesn't match leaves `id` undefined, and the request is dropped.
    // "/api/label/101/es-ES/sound" with the variant "Neutral" becomes "es-ES 101 Neutral".
    const [, id, culture] = /^\/api\/label\/(\d+)\/([^/]+)\/sound$/i.exec(path) ?? [];
    return id ? [`${culture} ${id} ${query.preferredVariant}`] : [];
  });
/**
 * Gives the ids as strings, one for each reported opening, so a phrase that is reported twice is
 * listed twice. "/api/Label/101/translation/event" gives "101"; other requests add nothing.
 */
const openedPhrases = async (control: Control) =>
  (await control.requests("POST")).flatMap(
    ({ path }) => /^\/api\/Label\/(\d+)\/translation\/event$/i.exec(path)?.[1] ?? [],
  );

test("a phrase is found, opened and played, and only one is open at a time", async ({
  page,
  control,
}) => {
  await open(page, "/library/content-group-branch?contentGroupId=11");
  await button(page, /^Pain/).click();
  await expect(page).toHaveURL(/content-group-area\?contentGroupId=12/);

  await phrase(page, "Where does it hurt?").click();
  await expect(page.getByText("¿Dónde le duele?")).toHaveAttribute("lang", "es-ES");
  await expect(button(page, "Pause")).toBeVisible();
  await expect.poll(() => askedSounds(control)).toEqual(["es-ES 101 Neutral"]);
  // After the end the button plays it again, this time from the device.
  await expect(button(page, "Pause")).toHaveCount(0);
  await page.getByText("¿Dónde le duele?").click();
  await expect(button(page, "Pause")).toBeVisible();
  // Still one request after two playbacks: the second one didn't ask the backend for the recording
  // again.
  expect(await askedSounds(control)).toHaveLength(1);

  // A double press has to count as one. If both halves counted, the second would close the phrase
  // that the first has opened.
  await phrase(page, "Are you tired?").dblclick();
  await expect(page.getByText("¿Dónde le duele?")).toHaveCount(0);
  await expect(phrase(page, "Where does it hurt?")).toHaveAttribute("aria-expanded", "false");
  // Gives a wrong closing time to show before the next check, and separates the following click
  // from the double press.
  await page.waitForTimeout(400);
  await expect(phrase(page, "Are you tired?")).toHaveAttribute("aria-expanded", "true");
  await phrase(page, "Are you tired?").click();
  await expect(page.getByText(/¿Está cansad/)).toHaveCount(0);
  await expect(button(page, "Pause")).toHaveCount(0);
  // Phrase 102 was pressed three times and 101 was played twice, yet each opening is reported
  // once. Replaying and closing report nothing.
  await expect.poll(() => openedPhrases(control)).toEqual(["101", "102"]);
});

test("a phrase that is opened low in the list is scrolled into view, with its translation and buttons", async ({
  page,
}) => {
  // On a screen this small, a row at the lower edge leaves no room below it for the translation
  // and the buttons, so the list has to scroll.
  await page.setViewportSize({ width: 320, height: 480 });
  await open(page, pain);
  const line = phrase(page, "Are you tired?");
  // As low as possible.
  await line.evaluate((row) => row.scrollIntoView({ block: "end" }));
  await line.click();
  await expect(page.getByText(/¿Está cansad/)).toBeInViewport({ ratio: 1 });
  const tabs = page.getByRole("navigation").getByRole("button", { name: "Library" });
  // The upper edge of the navigation button, which is the lower limit for the content of the list.
  const bottom = (await tabs.boundingBox())!.y;
  // Measured anew at each poll, since the position changes while the list is scrolling.
  const end = async () => {
    const { y, height } = (await button(page, "Show in full screen").boundingBox())!;
    return y + height;
  };
  await expect.poll(end).toBeLessThanOrEqual(bottom);
});

test("no phrase is shown as unverified while the patient's phrases are loading", async ({
  page,
}) => {
  // The function passed to `Promise` runs at once, so after the next statement `letThrough` is the
  // function that resolves `isWanted`. The empty one only gives the variable a value until then.
  let letThrough = () => {};
  const isWanted = new Promise<void>((resolve) => (letThrough = resolve));
  // Has to be in place before signing in, so that no request for the Spanish phrases can get past
  // it. Each one is held until `letThrough` is called.
  await page.route(/phrase\/app\?cultureCode=es-ES/, async (route) => {
    await isWanted;
    await route.continue();
  });
  await signIn(page, "bo@clinic.example");
  await page.getByRole("navigation").getByRole("button", { name: "Phrases" }).click();
  await button(page, /^Pain/).first().click();
  await expect(page.getByRole("heading", { name: "Pain" }).last()).toBeVisible();
  await expect(button(page, "4 phrases")).toBeVisible();
  // A count of zero also holds on a screen that hasn't been drawn. The heading and the "4 phrases"
  // button are therefore awaited first: the list is there, and its rows are held back.
  await expect(page.getByRole("menuitem")).toHaveCount(0);
  letThrough();
  await phrase(page, "Where does it hurt?").click();
  await expect(page.getByText("¿Dónde le duele?")).toBeVisible();
});

test("the patient answers by pointing, and the staff hear the answer in their language", async ({
  page,
  control,
}) => {
  await open(page, pain);
  await phrase(page, "Where does it hurt?").click();
  // The group is named in the language of the staff and contains the Spanish text that the patient
  // reads.
  const answer = page.getByRole("group", { name: "In my stomach" });
  await expect(answer.getByText("En el estómago")).toBeVisible();
  await answer.click();
  await expect(answer.getByRole("button", { name: "Pause" })).toBeVisible();
  // Only one of two recordings plays.
  await expect(button(page, "Pause")).toHaveCount(1);
  // The answer is requested in English, unlike the question. Phrase 101 may be in the list as
  // well, so only the presence of 202 is checked.
  expect(await askedSounds(control)).toContain("en-US 202 Neutral");
});

test("text and recording match the patient's gender, and a change of it stops the playback", async ({
  page,
  control,
}) => {
  await open(page, nightShift);
  // The gender is offered after the language is chosen, so the language is pressed again even
  // though it stays the same. The address check waits until the app is back on the list.
  const chooseGender = async (gender: "male" | "female") => {
    await button(page, /Patient language/).click();
    await page.getByTestId("language-option-es-ES").first().click();
    await page.getByTestId(`language-gender-${gender}`).click();
    await expect(page).toHaveURL(/contentGroupId=16/);
  };
  // A recording must be playing before the gender changes, or the missing "Pause" button would
  // prove nothing. Each round of the loop ends with a playback for the same reason.
  await phrase(page, "Are you nervous?").click();
  await expect(button(page, "Pause")).toBeVisible();
  // `as const` keeps "male" and "female" as literal types, which `chooseGender` requires;
  // otherwise they would widen to `string`.
  for (const [gender, text] of [
    ["male", "¿Está nervioso?"],
    ["female", "¿Está nerviosa?"],
  ] as const) {
    await chooseGender(gender);
    await expect(page.getByText(text)).toBeVisible();
    await expect(button(page, "Pause")).toHaveCount(0);
    await page.getByText(text).click();
    await expect(button(page, "Pause")).toBeVisible();
  }
  // The playback before the first choice may have added a request of its own, so the two expected
  // ones are looked for among the others, in any order.
  await expect
    .poll(() => askedSounds(control))
    .toEqual(expect.arrayContaining(["es-ES 108 Masculine", "es-ES 108 Feminine"]));
});

test("a sensitive phrase plays only after consent, and asks whether it was understood", async ({
  page,
  control,
}) => {
  await open(page, pain);
  await phrase(page, "Have you taken any drugs?").click();
  await expect(dialog(page)).toContainText("sensitive subject");
  // Checked while the question is still open: the recording isn't even requested before the user
  // agrees.
  expect(await askedSounds(control)).toEqual([]);
  await dialog(page).getByRole("button", { name: "OK" }).click();
  await expect(button(page, "Pause")).toBeVisible();
  expect(await askedSounds(control)).toEqual(["es-ES 103 Neutral"]);

  await page.getByText("¿Me entiende?").click();
  // The consent covers the follow-up question too: pressing it plays recording 301 without a
  // second dialog.
  await expect(dialog(page)).toHaveCount(0);
  await expect.poll(() => askedSounds(control)).toContain("es-ES 301 Neutral");
});

test.describe("a phrase without a verified translation", () => {
  const translate = "/api/live-translation/translate";
  const machineText = "Espere fuera, por favor.";

  test("is translated by machine, marked as such, and saved", async ({ page, control }) => {
    // Prepared before the phrase is opened, because opening it is what requests the translation.
    await control.texts([{ text: "Please wait outside.", translatedText: machineText }]);
    await open(page, pain);
    await phrase(page, "Please wait outside.").click();
    await expect(page.getByText(machineText)).toHaveAttribute("lang", "es-ES");
    await button(page, "Not a verified translation").click();
    await expect(dialog(page)).toContainText("translated by machine");
    await dialog(page).getByRole("button", { name: "OK" }).click();
    const spoken = await control.requests("POST", "/api/live-translation/text-to-speech");
    // Exactly one request is expected, since the arrays must have the same length, but its body
    // may contain further fields.
    expect(spoken.map(({ body }) => body)).toMatchObject([
      { text: machineText, cultureCode: "es-ES" },
    ]);

    // An earlier press would count as the second half of a double press.
    await page.waitForTimeout(400);
    await phrase(page, "Please wait outside.").click();
    await expect(page.getByText(machineText)).toHaveCount(0);
    // Keeps the closing and the reopening apart, so that they count as two single presses.
    await page.waitForTimeout(400);
    await phrase(page, "Please wait outside.").click();
    await expect(page.getByText(machineText)).toBeVisible();
    // The phrase was opened twice but translated once: the second time, the saved text is shown.
    expect(await control.requests("POST", translate)).toHaveLength(1);
  });

  test("is withheld if the machine translation is too uncertain", async ({ page, control }) => {
    // The setting is a percentage and the score a fraction: 0.56 is 56 percent, just below the
    // required 57, so the text must be withheld.
    await control.patch("organizations", 1, {
      settings: [{ name: "LiveTranslateAccuracyThreshold", value: "57" }],
    });
    await control.texts([
      { text: "Please wait outside.", translatedText: machineText, accuracyScore: 0.56 },
    ]);
    await open(page, pain);
    await phrase(page, "Please wait outside.").click();
    await expect(page.getByText("Not shown: the translation may be wrong")).toBeVisible();
    await expect(page.getByText(machineText)).toHaveCount(0);
    // Withheld text must not be heard either: there is no play button, and no speech is requested
    // for it.
    await expect(button(page, /^Play/)).toHaveCount(0);
    expect(await control.requests("POST", "/api/live-translation/text-to-speech")).toEqual([]);
  });

  test("can be retried after a failure", async ({ page, control }) => {
    await control.texts([{ text: "Please wait outside.", translatedText: machineText }]);
    // Both failures have to be used up before a translation can succeed, so the message must
    // appear first and the text only after "Try again".
    await control.next({ path: translate, status: 500, times: 2 });
    await open(page, pain);
    await phrase(page, "Please wait outside.").click();
    await expect(page.getByText("This couldn’t be translated.")).toBeVisible();
    await button(page, "Try again").click();
    await expect(page.getByText(machineText)).toBeVisible();
  });

  test("stays closed where machine translation is not allowed", async ({ page, control }) => {
    await control.patch("organizations", 1, {
      settings: [{ name: "BlockLiveTranslatePhrases", value: "true" }],
    });
    await open(page, pain);
    await phrase(page, "Please wait outside.").click();
    await expect(dialog(page)).toContainText("No translation available");
    await dialog(page).getByRole("button", { name: "OK" }).click();
    // Confirming the message doesn't open the phrase, and because it stayed closed, no opening is
    // reported.
    await expect(phrase(page, "Please wait outside.")).toHaveAttribute("aria-expanded", "false");
    expect(await openedPhrases(control)).toEqual([]);
  });
});

test("the patient sees a picture, and the sentence as large as it fits", async ({ page }) => {
  await open(page, nightShift);
  await phrase(page, "Please sit on this chair.").click();
  const sentence = "Siéntese en esta silla, por favor.";
  await button(page, "Show image").click();
  await expect(page.getByRole("dialog").getByRole("img", { name: sentence })).toBeVisible();
  await page.keyboard.press("Escape");
  await expect(page.getByRole("dialog")).toHaveCount(0);
  // Escape closes the picture but not the phrase behind it, whose buttons are needed for the next
  // step.
  await expect(phrase(page, "Please sit on this chair.")).toHaveAttribute("aria-expanded", "true");

  await button(page, "Show in full screen").click();
  await expect(page.getByRole("dialog").getByText(sentence)).toBeVisible();
});

test("phrases are added to a playlist and removed, and a refused change is reverted", async ({
  page,
  control,
}) => {
  // The list starts with 102 and 101, so "Where does it hurt?" (101) offers "Remove", and the
  // phrase about drugs (103) offers "Add to playlist".
  await control.patch("playlists", 700, { name: "My round", labels: [102, 101], userId: "u2" });
  await open(page, `${pain}&addToPlaylistId=700`);
  const toggle = (name: RegExp) => button(page, name);
  await expect(toggle(/^Remove: Where does it hurt/)).toBeVisible();

  const address = "/api/Playlist/700/labels";
  await toggle(/^Add to playlist: Have you taken any drugs/).click();
  await expect(page.getByText("Added to My round")).toBeVisible();
  // The button can be used again once the change is done. Only the new id is sent, not the whole
  // list.
  await expect(toggle(/^Remove: Have you taken any drugs/)).toBeEnabled();
  expect((await control.requests("POST", address)).map(({ body }) => body)).toEqual([
    { labelIds: [103] },
  ]);

  // The delay leaves time to see the state in between: the button changes at once and is disabled
  // while the request runs, then the refusal turns it back.
  await control.next({ method: "DELETE", path: address, status: 403, delayMs: 500 });
  await toggle(/^Remove: Where does it hurt/).click();
  await expect(toggle(/^Add to playlist: Where does it hurt/)).toBeDisabled();
  await expect(toggle(/^Remove: Where does it hurt/)).toBeEnabled();
  await expect(page.getByText("Something went wrong. Please try again.")).toBeVisible();

  // The change is saved, but the response gets lost.
  await control.next({ method: "DELETE", path: address, loseAnswer: true });
  await toggle(/^Remove: Where does it hurt/).click();
  await expect(toggle(/^Add to playlist: Where does it hurt/)).toBeEnabled();
  // After reloading, the page shows what the backend has stored: 101 is gone although the answer
  // was lost, and 103 is still there.
  await page.reload();
  await expect(toggle(/^Add to playlist: Where does it hurt/)).toBeVisible();
  await expect(toggle(/^Remove: Have you taken any drugs/)).toBeVisible();
});

test("a list is searched, and the rest of the library as well", async ({ page, control }) => {
  await open(page, admission);
  await button(page, "Search").click();
  await expect(page.getByText("Find phrases")).toBeVisible();
  const field = page.getByRole("searchbox", { name: "Search" });
  await expect(field).toBeFocused();
  // Spaces around the text and the case of its letters must make no difference.
  await field.fill("  TIRED ");
  await expect(page.getByRole("heading", { name: "In this list" })).toBeVisible();
  // A list of texts is compared with all rows, so a further match would fail the test.
  await expect(page.getByRole("menuitem")).toHaveText(["Are you tired?"]);
  await field.fill("hurt");
  await expect(page.getByRole("menuitem")).toHaveText(["Where does it hurt?"]);
  // This phrase isn't part of the opened list, so it appears under a heading of its own, and it
  // can be opened from there.
  await field.fill("nervous");
  await expect(page.getByRole("heading", { name: "Other matches" })).toBeVisible();
  await phrase(page, "Are you nervous?").click();
  await expect.poll(() => openedPhrases(control)).toEqual(["108"]);

  // Escape ends the search, and the full list of two phrases returns.
  await field.press("Escape");
  await expect(page.getByRole("heading", { name: "Admission" })).toBeVisible();
  await expect(page.getByRole("menuitem")).toHaveCount(2);
});

test("a branch is searched, and the results are still there on the way back", async ({ page }) => {
  await open(page, "/library/content-group-branch?contentGroupId=24");
  await button(page, "Search").click();
  await page.getByRole("searchbox", { name: "Search" }).fill("pain");
  await expect(phrase(page, "No pain")).toBeVisible();
  await button(page, /^Pain/).click();
  await expect(phrase(page, "Where does it hurt?")).toBeVisible();
  // The first step back leads from the opened area to the results with the search text intact. The
  // second ends the search and shows the branch itself.
  await page.goBack();
  await expect(phrase(page, "No pain")).toBeVisible();
  await page.goBack();
  await expect(page.getByRole("heading", { name: "Ward rounds" })).toBeVisible();
  await expect(button(page, /^Emergency/)).toBeVisible();
});

test("a ready-made playlist is added to the library, unless the backend refuses", async ({
  page,
  control,
}) => {
  await open(page, admission);
  // Only the first attempt fails. The button then keeps its name and becomes usable again, so the
  // second press sends the same body once more.
  await control.next({ method: "POST", path: "/api/user/library", status: 500 });
  await button(page, "Add to your library").click();
  await expect(button(page, "Add to your library")).toBeEnabled();
  await button(page, "Add to your library").click();
  await expect(page.getByText("Added to your library")).toBeVisible();
  await expect(button(page, "Remove from your library")).toBeVisible();
  const starred = await control.requests("POST", "/api/user/library");
  expect(starred.map(({ body }) => body)).toEqual([{ contentGroupId: 13 }, { contentGroupId: 13 }]);
  await page.reload();
  await expect(button(page, "Remove from your library")).toBeVisible();
});

test("a phrase below the open one stays in its place when it is opened", async ({ page }) => {
  await open(page, "/library/content-group-area?contentGroupId=18");
  const ask = (place: string) => phrase(page, `Do you have pain in your ${place}?`);
  await ask("neck").click();
  // The wheel acts on what is under the pointer, so the pointer is put over the list first.
  await page.mouse.move(195, 500);
  await page.mouse.wheel(0, 400);
  // `wheel` doesn't wait for the scrolling to end, and a position measured too early would be
  // wrong.
  await page.waitForTimeout(300);
  const place = (await ask("chest").boundingBox())!;
  await ask("chest").click();
  await expect(ask("chest")).toHaveAttribute("aria-expanded", "true");
  // Opening "chest" closes "neck" above it, which would pull the row upwards if the list didn't
  // make up for it. With 0 digits, a difference below half a pixel is accepted.
  expect((await ask("chest").boundingBox())!.y).toBeCloseTo(place.y, 0);
});
