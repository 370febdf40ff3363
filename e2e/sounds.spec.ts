/*
 * Checks when recordings and generated speech are loaded, played, reported as missing and stopped.
 * `listen` is set up before the app opens and returns a function that gives the sounds heard so
 * far in order, while `asked` counts the requests for a phrase's sound. Together they tell a
 * recording that was loaded again from one that was kept. Failures and delays are prepared with
 * `control.next` before the press that they should affect.
 */
import { button } from "./button";
import { type Control, expect, type Page, test } from "./fixtures";
import { listen } from "./heardSounds";
import { openSettings } from "./openSettings";
import { signIn } from "./signIn";

const phrase = (page: Page, text: string) =>
  page.getByRole("menuitem", { name: text, exact: true });

async function openNightShift(page: Page) {
  await signIn(page, "bo@clinic.example");
  // The session has to be in place before the playlist is opened directly by its address.
  await expect(page.getByRole("navigation").getByRole("button", { name: "Library" })).toBeVisible();
  await page.goto("/library/content-group-playlist?contentGroupId=16");
}

const soundOf = (labelId: number) => `/api/label/${labelId}/es-ES/sound`;
/**
 * Counts logged requests at the moment of the call, so one that is still waiting for its response
 * is not included.
 */
const asked = async (control: Control, labelId: number) =>
  (await control.requests("GET", soundOf(labelId))).length;

test("a recording that fails to load is reported, and plays as soon as it is available", async ({
  page,
  control,
}) => {
  const heard = await listen(page, control, ["es109n"]);
  // Each press sends up to two requests.
  await control.next({ path: soundOf(109), status: 500, times: 2 });
  await openNightShift(page);
  await phrase(page, "Please sit on this chair.").click();
  await page.getByRole("alertdialog").getByRole("button").click();
  // Makes sure that the next dialog found is a new one and not the rest of this one.
  await expect(page.getByRole("alertdialog")).toHaveCount(0);

  // The response is no sound, as in a network that requires a sign-in first.
  await control.next({
    path: "/files/sounds/es109n.wav",
    times: 2,
    status: 200,
    headers: { "Content-Type": "text/html" },
    body: "Welcome, guest",
  });
  await button(page, "Play").click();
  await page.getByRole("alertdialog").getByRole("button").click();
  // An earlier press would count as the second half of a double press.
  await page.waitForTimeout(300);
  await button(page, "Play").click();
  await expect.poll(heard).toEqual(["es109n"]);
  // Two requests for the first press, two for the second and one for the successful third make
  // five.
  expect(await asked(control, 109)).toBe(5);

  // Waits for the end of the playback, so that the reload doesn't interrupt it.
  await expect(button(page, "Pause")).toHaveCount(0);
  await page.reload();
  await phrase(page, "Please sit on this chair.").click();
  // The list starts anew with the page, so one entry means one playback since the reload. The
  // request count stays at five, because the recording was kept.
  await expect.poll(heard).toEqual(["es109n"]);
  expect(await asked(control, 109)).toBe(5);
});

test("a tapped phrase plays on a connection that is too slow to be checked", async ({
  page,
  control,
}) => {
  const heard = await listen(page, control, ["es109n"]);
  await openNightShift(page);
  await expect(phrase(page, "Please sit on this chair.")).toBeVisible();
  // For a HEAD request the handler neither continues nor aborts, so it hangs without an answer.
  // The route is added after the page has loaded, which therefore isn't affected.
  await page.route("**/", (route) =>
    route.request().method() === "HEAD" ? undefined : route.continue(),
  );
  await phrase(page, "Please sit on this chair.").click();
  // The short limit is the point: playback must not wait for the hanging check.
  await expect.poll(heard, { timeout: 4000 }).toEqual(["es109n"]);
});

test("a phrase without a recording says so, and what to do", async ({ page, control }) => {
  await control.next({ path: soundOf(109), status: 404 });
  await openNightShift(page);
  await phrase(page, "Please sit on this chair.").click();
  await button(page, "No sound available").click();
  await expect(page.getByRole("alertdialog")).toContainText(
    "Show the text to the patient instead.",
  );
  await page.getByRole("alertdialog").getByRole("button").click();

  // A missing recording isn't blamed on the connection.
  await page.waitForTimeout(1000);
  // Each press sends up to two requests.
  await control.next({ path: soundOf(109), status: 500, times: 2 });
  await page.reload();
  await phrase(page, "Please sit on this chair.").click();
  await expect(button(page, "No sound available")).toBeVisible();
  // The log outlives the reload, so the total includes the request of the first press.
  await expect.poll(() => asked(control, 109)).toBe(2);
  await expect(page.getByRole("alertdialog")).toHaveCount(0);
});

test("a recording that loads slowly doesn't play after its phrase was closed", async ({
  page,
  control,
}) => {
  const heard = await listen(page, control, ["es109n", "es112n"]);
  await control.next({ path: soundOf(109), delayMs: 6000 });
  await openNightShift(page);
  // The server logs a request only after its response.
  const isAsked = page.waitForRequest((request) => request.url().includes(soundOf(109)));
  await phrase(page, "Please sit on this chair.").click();
  // The phrase may be closed only once its request is under way. Otherwise there would be no late
  // recording to test.
  await isAsked;
  await phrase(page, "Please sit on this chair.").click();
  await phrase(page, "Are you allergic to penicillin?").click();
  await expect.poll(async () => (await heard()).length).toBe(1);
  // The request is logged with its response, so a count of one means that the recording has
  // arrived. The pause after it gives a wrong playback time to start.
  await expect.poll(() => asked(control, 109)).toBe(1);
  await page.waitForTimeout(500);
  expect(await heard()).toEqual(["?"]);
  await phrase(page, "Please sit on this chair.").click();
  await expect.poll(heard).toEqual(["?", "es109n"]);
  // The late recording was not played but kept: the phrase now sounds without a second request.
  expect(await asked(control, 109)).toBe(1);
});

test("an open phrase doesn't play while another screen covers it", async ({ page, control }) => {
  const heard = await listen(page, control, ["es109n"]);
  await openNightShift(page);
  await phrase(page, "Please sit on this chair.").click();
  await expect.poll(heard).toEqual(["es109n"]);
  await page.getByRole("navigation").getByRole("button", { name: "Live translate" }).click();
  await openSettings(page);
  const autoplay = page.getByRole("switch", { name: "Phrase library" });
  // Switches the setting off and on again, which leaves it as it was but could start the phrase
  // that is still open behind this screen.
  await autoplay.click();
  await autoplay.click();
  await expect(autoplay).toBeChecked();
  await page.waitForTimeout(1000);
  expect(await heard()).toEqual(["es109n"]);
});

test("the full-screen view plays its phrase, also on a rotated phone, and stops when it closes", async ({
  page,
  control,
}) => {
  const heard = await listen(page, control, ["es109n"]);
  // Stretches the loading to 1.5 seconds, so that the disabled play button can be observed.
  await control.next({ path: soundOf(109), delayMs: 1500 });
  await openNightShift(page);
  await phrase(page, "Please sit on this chair.").click();
  await button(page, "Show in full screen").click();
  const viewer = page.getByRole("dialog");
  const play = viewer.getByRole("button", { name: "Play translation" });
  const stop = viewer.getByRole("button", { name: "Stop playback" });
  await expect(play).toBeDisabled();
  await expect(stop).toBeVisible();
  // The button becomes available again after the playback. By then the recording must have been
  // heard exactly once.
  await expect(play).toBeEnabled();
  expect(await heard()).toEqual(["es109n"]);

  await page.setViewportSize({ width: 844, height: 390 });
  await play.click();
  await expect.poll(heard).toEqual(["es109n", "es109n"]);
  // Closes the view during the second playback. The missing pause button then shows that the sound
  // has stopped.
  await viewer.getByRole("button", { name: "Close full screen" }).click();
  await expect(button(page, "Play")).toBeVisible();
  await expect(button(page, "Pause")).toHaveCount(0);
});

test("generated speech is played and stopped from the full-screen view, too", async ({
  page,
  control,
}) => {
  const translatedText = "Espere fuera, por favor, hasta que alguien venga a buscarle.";
  await control.texts([{ text: "Please wait outside.", translatedText }]);
  await signIn(page, "bo@clinic.example");
  await expect(page.getByRole("navigation").getByRole("button", { name: "Library" })).toBeVisible();
  await page.goto("/library/content-group-area?contentGroupId=12");
  await phrase(page, "Please wait outside.").click();
  await button(page, "Show in full screen").click();
  const viewer = page.getByRole("dialog").filter({ hasText: translatedText });
  // The speech starts by itself with the phrase, so it has to be stopped before it can be started
  // by hand.
  await viewer.getByRole("button", { name: "Stop playback" }).click();
  await viewer.getByRole("button", { name: "Play translation" }).click();
  await expect(viewer.getByRole("button", { name: "Stop playback" })).toBeVisible();
  // Waits for the speech to end by itself, after which it can be played again.
  await expect(viewer.getByRole("button", { name: "Play translation" })).toBeEnabled();
});
