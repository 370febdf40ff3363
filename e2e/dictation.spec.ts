/*
 * Drives dictation and live translation with spoken sentences and a speech hub that can be made to
 * misbehave. The tests share one pattern: set the sounds and the server's behaviour, open the
 * screen, start the microphone, and wait for text in the box. Partial text serves as the signal
 * that a sentence is under way before a connection is dropped, a recording stopped or a screen
 * left. Assertions on the complete value detect lost and repeated words alike.
 */
import { expect, type Page, sentence, silence, test } from "./microphone";
import { signIn } from "./signIn";

const box = (page: Page) => page.getByRole("textbox", { name: "Dictation" });
const speak = (page: Page) => page.getByRole("button", { name: "Tap the microphone to speak" });

async function open(page: Page) {
  await signIn(page, "bo@clinic.example");
  await expect(page.getByRole("navigation")).toBeVisible();
  await page.goto("/dictation");
}

test("dictated text follows the typed text, in the size that the user has set", async ({
  page,
  microphone,
}) => {
  await microphone.hears(silence(500), sentence("Please wait here"));
  await open(page);
  await box(page).fill("The doctor is coming.");
  await speak(page).click();
  // The typed text stays in front, and one space is put between it and the dictated words.
  await expect(box(page)).toHaveValue("The doctor is coming. Please wait here", {
    timeout: 30_000,
  });
  // Silence ends the recording, and the text can be corrected.
  await expect(speak(page)).toBeVisible({ timeout: 20_000 });
  await box(page).fill("The doctor is coming.");

  await page.getByRole("button", { name: "Text size" }).click();
  // The computed size is a string such as "20px", of which parseFloat keeps 20.
  const size = () => box(page).evaluate((field) => parseFloat(getComputedStyle(field).fontSize));
  const before = await size();
  // Works by keyboard alone: Tab reaches the control, five arrow presses enlarge the text, and
  // Escape must return the focus to the button that opened it.
  await page.keyboard.press("Tab");
  for (let step = 0; step < 5; step++) await page.keyboard.press("ArrowRight");
  await page.keyboard.press("Escape");
  await expect(page.getByRole("button", { name: "Text size" })).toBeFocused();
  // With a starting size of 20 pixels, the new one has to exceed 28.
  expect(await size()).toBeGreaterThan(1.4 * before);
  await page.getByRole("button", { name: "Change contrast" }).click();
  // Size and contrast must both survive a new load of the page.
  await page.reload();
  await expect(box(page)).toHaveCSS("color", "rgb(255, 255, 255)");
  expect(await size()).toBeGreaterThan(1.4 * before);
});

test("a connection that breaks in mid-sentence loses no word", async ({
  page,
  control,
  microphone,
}) => {
  const said = sentence("Does it hurt when you breathe in");
  await microphone.hears(silence(500), said);
  // The server hears it again over the new connection.
  await control.utterances([{ text: said.text }, { text: said.text }]);
  await open(page);
  await speak(page).click();
  // The first word shows that the sentence is under way, so the connection is dropped in the
  // middle of it.
  await expect(box(page)).toHaveValue(/Does/, { timeout: 30_000 });
  await control.hub("live-transcription", "drop");
  // The whole value is compared, so words that were written twice after the reconnection would
  // fail as well.
  await expect(box(page)).toHaveValue("Does it hurt when you breathe in", { timeout: 40_000 });
});

test("two sentences without a pause both arrive, though the hub sends the second one late", async ({
  page,
  control,
  microphone,
}) => {
  // No silence stands between the two sentences, so a pause can't be what separates them.
  await microphone.hears(
    silence(300),
    sentence("Do not take this."),
    sentence("Before meals take the red one."),
  );
  await control.hubWays(["endsInMidSpeech", "hasNoPartialTexts", "hasEmptyTexts", "hasLateTexts"]);
  await open(page);
  await speak(page).click();
  await expect(box(page)).toHaveValue("Do not take this.");
  // Lets the second sentence be spoken before Done ends the recording. Its text may still be on
  // its way at that point.
  await page.waitForTimeout(1500);
  await page.getByRole("button", { name: "Done" }).click();
  await expect(box(page)).toHaveValue("Do not take this. Before meals take the red one.");
  // An empty status shows that no message about waiting is left behind.
  await expect(page.getByRole("status")).toHaveText("");
});

test("silence is explained, and a stop in mid-sentence keeps the last words", async ({
  page,
  microphone,
}) => {
  // No sound is set before this recording, which leads to the alert about silence.
  await open(page);
  await speak(page).click();
  await expect(page.getByRole("alertdialog")).toContainText("nothing covers the microphone", {
    timeout: 30_000,
  });
  await page.getByRole("alertdialog").getByRole("button").click();

  await microphone.hears(silence(500), sentence("Please take off your shirt and lie down"));
  await speak(page).click();
  await expect(box(page)).toHaveValue(/Please take/, { timeout: 30_000 });
  // Remembers what the user could already read. Text may be added after the stop, but this
  // beginning must remain.
  const seen = await box(page).inputValue();
  await page.getByRole("button", { name: "Done" }).click();
  await expect(speak(page)).toBeVisible({ timeout: 20_000 });
  expect((await box(page).inputValue()).startsWith(seen)).toBe(true);
});

test("an interrupted turn waits for a correction, and one whose screen was left opens nothing", async ({
  page,
  control,
  microphone,
}) => {
  // Long enough that speech is still going on when the first words have appeared and the test
  // interrupts it.
  const said = sentence("I am not allergic to penicillin but my son is and he is here");
  const speakAs = async (side: "driver" | "responder") => {
    await microphone.hears(silence(300), said);
    await page.getByTestId(`microphone-${side}`).click();
    await expect(page.getByText(/^I am not/)).toBeVisible({ timeout: 30_000 });
  };
  await signIn(page, "bo@clinic.example");
  await speakAs("driver");
  // Another tab or app comes to the foreground for a moment.
  await page.evaluate(() => {
    // The property must be configurable, because the second round defines it again and would
    // otherwise throw.
    for (const value of ["hidden", "visible"]) {
      Object.defineProperty(document, "visibilityState", { value, configurable: true });
      document.dispatchEvent(new Event("visibilitychange"));
    }
  });
  // The unfinished turn ends up in an editable box instead of being translated.
  await expect(page.getByRole("textbox")).toHaveValue(/^I am not/);
  await expect(page.getByText(/Please check the text/)).toBeVisible();
  await page.getByRole("button", { name: "Go back" }).click();

  await speakAs("driver");
  // Stops before the last words have arrived.
  await page.getByTestId("microphone-stop").evaluate((stop: HTMLElement) => {
    stop.click();
    history.back();
  });
  // Gives a late text the time to open a screen or start a translation, which must not happen.
  await page.waitForTimeout(2500);
  await expect(page.getByTestId("microphone-driver")).toBeVisible();
  // Covers both turns: neither the interrupted one nor the abandoned one has asked for a
  // translation.
  expect(await control.requests("POST", "/api/live-translation/translate")).toEqual([]);
});

test("a translation can be translated back", async ({ page }) => {
  await signIn(page, "bo@clinic.example");
  await page.getByText("Type here").click();
  await page.getByRole("textbox").fill("You may go home tomorrow");
  await page.getByTestId("live-translate-submit").click();
  await page.getByRole("button", { name: /back translation/i }).click();
  const sheet = page.getByRole("dialog");
  await expect(sheet.getByText("You may go home tomorrow", { exact: true })).toBeVisible();
  // The marks [es and [en, in this order, show that the text went through Spanish and came back to
  // English.
  await expect(sheet.getByText(/^You may go home tomorrow \[es.*\[en/)).toBeVisible();
});

test("without any text from the hub the whole recording is transcribed, and the wait has an end", async ({
  page,
  control,
  microphone,
}) => {
  const path = "/api/live-translation/speech-to-text";
  await microphone.hears(silence(500), sentence("Please wait here"));
  // The first transcription takes 60 seconds, but the alert is awaited for 20, so the app has to
  // end the wait itself. The retry gets a normal answer.
  await control.next({ path, delayMs: 60_000 });
  // Fails often enough to cover repeated attempts to connect, so no text comes from the hub.
  await control.next({ path: "/hubs/live-transcription/negotiate", status: 503, times: 99 });
  await open(page);
  await speak(page).click();
  const done = page.getByRole("button", { name: "Done" });
  await expect(done).toBeVisible();
  // The recording has to contain the sentence, since it is the sole source of the text here.
  await page.waitForTimeout(2500);
  await done.click();
  await page
    .getByRole("alertdialog")
    .getByRole("button", { name: "Try again" })
    .click({ timeout: 20_000 });
  await expect(box(page)).toHaveValue("Please wait here");
});
