/*
 * Tests the lab in the phone build: typed and spoken turns, manual turns, dictation, broken
 * connections, offline models and settings. openLab switches the feature on, signs in and waits
 * until the lab is idle, and isIdle later marks the end of a session or turn. Speech comes from
 * the microphone fixture, which is given its sounds before the lab is opened or between turns. The
 * tests compare what the bubbles show with the messages the app sent to the hub, read through sent
 * and sentTypes.
 */
import { waysTogether } from "../server/hubs/ways";
import { button } from "./button";
import type { Control } from "./fixtures";
import { expect, type Page, sentence, silence, test } from "./microphone";
import { signIn } from "./signIn";

test.use({ build: "phone" });

const pain = sentence("Where does it hurt?");
const head = sentence("Me duele la cabeza.", "es-ES");
/**
 * Long on purpose: its speech lasts long enough to be stopped or talked over, and its recognition
 * long enough to be interrupted.
 */
const breath = "Please breathe in slowly and hold your breath until I tell you to go on.";

const bubbles = (page: Page) => page.getByTestId("lab-conversation-bubble");
const field = (page: Page) => page.getByRole("textbox", { name: "Message" });
/**
 * An enabled Start button is taken as the sign that nothing is running. The timeout is long
 * because a turn may first have to finish its translation and speech.
 */
const isIdle = (page: Page) => expect(button(page, "Start")).toBeEnabled({ timeout: 30_000 });

async function openLab(page: Page, control: Control) {
  // The flag has to be set before signing in, so that the navigation offers the lab.
  await control.flags({ feature_linguistic_pipeline_lab: true });
  await signIn(page, "bo@clinic.example");
  await page.getByRole("navigation").getByRole("button", { name: "Lab" }).click();
  await isIdle(page);
}

/** Adds the playback state to the text of each bubble. */
async function showAudio(page: Page) {
  // Needed before any check of texts such as "1 · Playing". It returns to the lab, so it can
  // follow openLab directly.
  await button(page, "Lab settings").click();
  await page.getByRole("switch", { name: "Show audio loading indicators" }).click();
  await button(page, "Go back").click();
}

interface Sent {
  type: string;
  input?: { inputId: string; value: { text: string; language?: string } };
}

/** The app's messages to the hub, without the audio itself. */
async function sent(control: Control): Promise<Sent[]> {
  const messages = await control.hubMessages("linguistics");
  return messages.flatMap(({ direction, message }) => {
    const call = message as { target?: string; arguments?: Sent[] };
    const [order] = call.arguments ?? [];
    // Keeps the app's own messages, not the hub's, and drops the audio, which would bury the few
    // messages that matter. Calls without arguments are left out as well.
    return direction === "in" && order && order.type !== "audio" ? [order] : [];
  });
}
const sentTypes = async (control: Control) => (await sent(control)).map(({ type }) => type);

// Gives every test the same two prepared answers: a known translation of the long sentence, and
// "No" with a low score for its language, so that the app can't be certain of it.
test.beforeEach(({ control }) =>
  control.texts([
    { text: breath, target: "es", translatedText: `Respire. ${breath}` },
    { text: "No", language: "es-ES", languageScore: 0.5 },
  ]),
);

test("a typed sentence is translated and spoken, and can be replayed and stopped", async ({
  page,
  control,
}) => {
  await openLab(page, control);
  await showAudio(page);
  await field(page).fill(breath);
  await button(page, "Send").click();
  await expect(bubbles(page)).toContainText(`Respire. ${breath}`);
  await expect(bubbles(page)).toContainText("1 · Playing");
  await expect(field(page)).toHaveValue("");
  await expect(bubbles(page)).toContainText("1 · Played", { timeout: 30_000 });
  await isIdle(page);
  // One typed sentence leads to two messages with an input, both with the whole text. Messages
  // without an input are skipped. This is read before the replay, so it covers the first playback
  // alone.
  expect((await sent(control)).flatMap(({ input }) => input?.value.text ?? [])).toEqual([
    breath,
    breath,
  ]);

  const play = bubbles(page).getByRole("button");
  await play.click();
  await expect(bubbles(page)).toContainText("1 · Playing");
  // An earlier press would count as a double press.
  await page.waitForTimeout(400);
  await play.click();
  await expect(bubbles(page)).toContainText("1 · Stopped");
  await isIdle(page);

  await button(page, "Clear conversation").click();
  await expect(bubbles(page)).toHaveCount(0);
});

test("two speakers are translated, and their speech plays in the order in which they spoke", async ({
  page,
  control,
  microphone,
}) => {
  await microphone.hears(silence(1500), pain, silence(1500), head);
  // The second translation arrives first.
  await control.texts([{ text: pain.text, target: "es", delayMs: 4000 }]);
  await openLab(page, control);
  await showAudio(page);
  await button(page, "Start").click();
  // The text grows quickly, so this checks every frame.
  await page.getByText(/^Where( does)?( it)?$/).waitFor({ timeout: 30_000 });
  await expect(bubbles(page).nth(1)).toContainText("My head hurts.", { timeout: 30_000 });
  // Reads both bubbles in the same instant, the moment the second begins to play. Two separate
  // assertions could pass even if the first bubble had finished only later.
  const whenSecondSpeaks = await page.waitForFunction(() => {
    const parts = [...document.querySelectorAll("[data-testid=lab-bubble-audio]")];
    const texts = parts.map(({ textContent }) => textContent ?? "");
    // Returns the texts themselves once the condition holds. Until then the result is false or
    // undefined, and Playwright calls the function again.
    return texts[1]?.includes("Playing") && texts;
  });
  // The first speech must be over by then, although its translation was held back for 4 seconds
  // and the second was ready earlier.
  expect(await whenSecondSpeaks.jsonValue()).toEqual([
    expect.stringContaining("1 · Played"),
    expect.stringContaining("1 · Playing"),
  ]);
  await expect(bubbles(page).first()).toContainText("¿Dónde le duele?");
  // Silence has ended the turn, and the next speaker is heard.
  await expect(bubbles(page).nth(1)).toContainText("1 · Played");
  await expect(button(page, "Finish speaking English")).toBeEnabled();
  await button(page, "End session").click();
  await isIdle(page);
  await expect.poll(() => sentTypes(control)).toContain("cancelSession");
});

for (const ways of waysTogether.linguistics) {
  test(`speaking and typing work with a hub that ${ways.join(", ")}`, async ({
    page,
    control,
    microphone,
  }) => {
    // Has to precede openLab, so the hub behaves this way from the first connection on.
    await control.hubWays(ways);
    await microphone.hears(silence(1500), pain, silence(1500), head);
    await openLab(page, control);
    await showAudio(page);
    await button(page, "Start").click();
    await expect(bubbles(page).first()).toContainText("¿Dónde le duele?", { timeout: 30_000 });
    await expect(bubbles(page).nth(1)).toContainText("My head hurts.", { timeout: 30_000 });
    await expect(bubbles(page).nth(1)).toContainText("1 · Played", { timeout: 30_000 });
    await expect(button(page, "Finish speaking English")).toBeEnabled({ timeout: 15_000 });
    await button(page, "End session").click();
    await isIdle(page);

    // New sounds for the manual turn, set while no session is running. The earlier bubbles stay,
    // so this turn is the third, nth(2), and the typed one after it the fourth, nth(3).
    await microphone.hears(silence(1000), pain);
    await button(page, "Speak English").click();
    await expect(bubbles(page).nth(2)).toContainText("Where", { timeout: 30_000 });
    await button(page, "Finish speaking English").click();
    await expect(bubbles(page).nth(2)).toContainText("¿Dónde le duele?", { timeout: 15_000 });
    await expect(bubbles(page).nth(2)).toContainText("1 · Played", { timeout: 30_000 });
    // The manual turn has to be completely over before the typed one is sent.
    await isIdle(page);

    await field(page).fill("Are you tired?");
    await button(page, "Send").click();
    await expect(bubbles(page).nth(3)).toContainText("1 · Played", { timeout: 30_000 });
  });
}

test("a speaker who talks during the playback is asked to repeat it", async ({
  page,
  control,
  microphone,
}) => {
  // A busy browser drops a part of the silence that ends the turn, so that is long, and so is the speech after it.
  const meanwhile = Array.from({ length: 6 }, () => head);
  await microphone.hears(silence(1500), pain, silence(6000), ...meanwhile, silence(4000), head);
  // A longer translation keeps the playback going while the second speaker is already talking.
  await control.texts([
    { text: pain.text, target: "es", translatedText: `¿Dónde le duele? ${breath}` },
  ]);
  await openLab(page, control);
  await button(page, "Start").click();
  // The dot accepts a straight as well as a curly apostrophe.
  const missed = page.getByText(/^Somebody wasn.t heard/);
  await expect(missed).toBeVisible({ timeout: 40_000 });
  // What was said during the playback must not become a bubble of its own, neither in part nor in
  // full.
  await expect(bubbles(page)).toHaveCount(1);
  await expect(bubbles(page).nth(1)).toContainText("My head hurts.", { timeout: 30_000 });
  // The request to repeat disappears once the repeated sentence has been heard.
  await expect(missed).toHaveCount(0);
});

test("a turn that is ended by hand contains all words until then", async ({
  page,
  control,
  microphone,
}) => {
  await microphone.hears(silence(1000), pain);
  await openLab(page, control);
  await button(page, "Speak English").click();
  await expect(page.getByText("Manual turn")).toBeVisible();
  // While one language is being spoken by hand, the other can't be started.
  await expect(button(page, "Speak European Spanish")).toBeDisabled();
  await expect(bubbles(page)).toContainText("Where", { timeout: 30_000 });
  await button(page, "Finish speaking English").click();
  // The divider stands between a text and its translation, so it shows that the turn was
  // translated after it was ended by hand.
  await expect(page.getByTestId("lab-translation-divider")).toBeVisible();
  await isIdle(page);
  const types = await sentTypes(control);
  // These two can come at any moment, depending on the timing, so they are left out before the
  // order is compared.
  const isByTheWay = (type: string) => ["keepAlive", "cancelOperation"].includes(type);
  // The input is paused before the session is cancelled, so that the words still under way can
  // arrive. Cancelling first could cut off the end of the sentence.
  expect(types.filter((type) => !isByTheWay(type))).toEqual([
    "initialize",
    "inputPaused",
    "cancelSession",
  ]);
});

test("a text in an uncertain language waits for the user's choice", async ({ page, control }) => {
  await openLab(page, control);
  // "No" is a word in both languages, and the answer prepared in beforeEach gives it a score of
  // just 0.5.
  await field(page).fill("No");
  await button(page, "Send").click();
  const spanish = page.getByRole("radio", { name: "Select European Spanish as source language" });
  await expect(spanish).toBeVisible();
  // Sending stays blocked until a language is chosen, so the text can't be translated from a
  // guessed one.
  await expect(button(page, "Send")).toBeDisabled();
  await spanish.click();
  // An earlier press would count as a double press.
  await page.waitForTimeout(400);
  await button(page, "Send").dblclick();
  await expect(page.getByTestId("lab-translation-divider")).toBeVisible();
  await isIdle(page);
  const texts = (await sent(control)).flatMap(({ input }) => input?.value ?? []);
  // The second text sent has to carry the language that the user chose.
  expect(texts[1]).toMatchObject({ text: "No", language: "es-ES" });
});

test("half a sentence isn't completed when the connection breaks", async ({
  page,
  context,
  control,
  microphone,
}) => {
  await microphone.hears(silence(1000), sentence(breath));
  await openLab(page, control);
  await showAudio(page);
  await button(page, "Start").click();
  // The sentence is long, so the connection breaks well before its end.
  await expect(bubbles(page)).toContainText("Please breathe", { timeout: 30_000 });
  await control.hub("linguistics", "drop");
  await isIdle(page);
  await expect(page.getByText("Connection lost. Start or submit again.")).toBeVisible();
  await expect(bubbles(page)).toContainText("Please breathe");
  // The half sentence stays readable, but without a translation or speech, since either could give
  // it a wrong meaning.
  await expect(page.getByTestId("lab-translation-divider")).toHaveCount(0);
  await expect(page.getByTestId("lab-bubble-audio")).toHaveCount(0);

  await context.setOffline(true);
  await field(page).fill(pain.text);
  await button(page, "Send").click();
  // Accepts either word, as the test cares that the user is told of the connection, not how.
  await expect(page.getByText(/network|internet/i)).toBeVisible();
  // A text that couldn't be sent stays in the field, so the user needn't type it again.
  await expect(field(page)).toHaveValue(pain.text);
  await context.setOffline(false);
  // An earlier press would count as a double press.
  await page.waitForTimeout(400);
  await button(page, "Send").click();
  await expect(bubbles(page).last()).toContainText("¿Dónde le duele?");
});

test("a dictation contains the last word", async ({ page, control, microphone }) => {
  await microphone.hears(silence(1000), pain, silence(1500), sentence(breath));
  await openLab(page, control);
  await button(page, "Service mode: Translate").click();
  await page.getByRole("radio", { name: "Dictate" }).click();
  // The button's name changes with the mode, and the focus has to return to it after the choice.
  await expect(button(page, "Service mode: Dictate")).toBeFocused();
  await button(page, "Start").click();
  await expect(page.getByText(/Please breathe/)).toBeVisible({ timeout: 30_000 });
  // Pressed as soon as the second sentence begins to appear, so words may still be on their way
  // when the session ends.
  await button(page, "End session").click();
  await isIdle(page);
  await expect(page.getByText(/Please breathe/)).toBeVisible();
  await expect(page.getByText(/Where does it hurt\?/)).toBeVisible();
  await expect(page.getByTestId("lab-translation-divider")).toHaveCount(0);
  const types = await sentTypes(control);
  // The same order as in a manual turn: pausing the input first leaves time for the last words.
  expect(types.indexOf("inputPaused")).toBeLessThan(types.indexOf("cancelSession"));

  // The chosen mode has to survive a restart, while the session itself is over.
  await page.reload();
  await page.getByRole("navigation").getByRole("button", { name: "Lab" }).click();
  await expect(button(page, "Service mode: Dictate")).toBeVisible();
});

test("the microphone closes when the user leaves the lab", async ({
  page,
  control,
  microphone,
}) => {
  // Wraps getUserMedia before the app's own scripts run, so every track it opens is recorded. The
  // list lives in the page and would be lost on a reload, which is why the test leaves the lab
  // through the navigation.
  await page.addInitScript(() => {
    const tracks: MediaStreamTrack[] = [];
    Object.assign(globalThis, { tracks });
    const devices = navigator.mediaDevices;
    // Bound to its object, because browsers refuse to run this method detached from it.
    const open = devices.getUserMedia.bind(devices);
    devices.getUserMedia = async (wanted) => {
      const stream = await open(wanted);
      tracks.push(...stream.getTracks());
      return stream;
    };
  });
  // Counts the tracks that still capture sound. A stopped track stays in the list but is "ended",
  // so it no longer counts.
  const openTracks = () =>
    page.evaluate(
      () =>
        (globalThis as unknown as { tracks: MediaStreamTrack[] }).tracks.filter(
          ({ readyState }) => readyState === "live",
        ).length,
    );
  await microphone.hears(silence(1000), sentence(breath));
  await openLab(page, control);
  await button(page, "Start").click();
  await expect(bubbles(page)).toContainText("Please", { timeout: 30_000 });
  expect(await openTracks()).toBe(1);
  await page.getByRole("navigation").getByRole("button", { name: "Library" }).click();
  // The microphone closes shortly after the screen changes, so this polls instead of counting
  // once.
  await expect.poll(openTracks).toBe(0);
  await expect.poll(() => sentTypes(control)).toContain("cancelSession");
});

test("the device works without the backend once its models are complete", async ({
  page,
  control,
  microphone,
}) => {
  await microphone.hears(silence(1000), pain);
  await openLab(page, control);
  await showAudio(page);
  // The button is named after the current mode, so pressing it switches to working on the device.
  // Without the models, that mode can't start.
  await button(page, "Online mode").click();
  await expect(page.getByRole("alert")).toContainText("Download the following models");
  await expect(button(page, "Start")).toBeDisabled();

  await button(page, "Offline models").click();
  // The next matching download gets 2000 letters instead of a model, which the app has to detect
  // as damage.
  await control.next({ path: "/files/models/small100-int8-litert/*", body: "x".repeat(2000) });
  await button(page, "Download missing models (3)").click();
  await expect(page.getByText(/^Model files are incomplete or damaged/)).toBeVisible({
    timeout: 60_000,
  });
  // Processed doesn't mean installed: the damaged model is counted here too, so 3/3 is reached
  // although one is still missing.
  await expect(page.getByText("Models processed: 3/3")).toBeVisible({ timeout: 60_000 });
  await button(page, "Go back").click();
  await expect(page.getByRole("alert")).toContainText("SMaLL-100");
  await button(page, "Offline models").click();
  // Just the damaged model is offered again; the two good ones are kept.
  await button(page, "Download missing models (1)").click();
  await expect(button(page, "Download missing models (0)")).toBeDisabled({ timeout: 60_000 });
  await button(page, "Go back").click();

  await isIdle(page);
  await button(page, "Start").click();
  await expect(bubbles(page)).toContainText("¿Dónde le duele?", { timeout: 30_000 });
  await expect(bubbles(page)).toContainText("1 · Played", { timeout: 30_000 });
  await button(page, "End session").click();
  await isIdle(page);
  await field(page).fill("Are you tired?");
  await button(page, "Send").click();
  await expect(bubbles(page).last()).toContainText("1 · Played", { timeout: 30_000 });
  // Covers the whole test: neither the spoken nor the typed turn may have used the hub.
  expect(await sent(control)).toEqual([]);

  // After a restart, installed models must not be reported as missing, not even for a moment.
  await page.reload();
  const lab = page.getByRole("navigation").getByRole("button", { name: "Lab" });
  await lab.waitFor();
  // Deliberately not awaited here: the check has to be running before the lab is opened, and its
  // result is collected after the click.
  const missing = page.evaluate(async () => {
    const isTold = () => /Download the following/.test(document.body.innerText);
    // The message may be there for a single frame.
    for (const end = performance.now() + 3000; performance.now() < end && !isTold();)
      await new Promise(requestAnimationFrame);
    return isTold();
  });
  await lab.click();
  expect(await missing).toBe(false);

  // A press on the capabilities of a language selects it, like any other press in its row.
  await button(page, /^Second language/).click();
  await page.getByRole("img", { name: /^Somali: .*speech input not supported/ }).click();
  await expect(button(page, "Speak English")).toBeEnabled();
  // Somali can be selected as a language but not spoken, so its button stays disabled while the
  // English one works.
  await expect(button(page, "Speak Somali")).toBeDisabled();
});

test("the settings are kept, and the next turn uses them", async ({ page, control }) => {
  await openLab(page, control);
  await button(page, "Lab settings").click();
  const slider = page.getByRole("slider");
  await slider.focus();
  // One press moves the slider by one step, which leads to 4.1 seconds.
  await page.keyboard.press("ArrowRight");
  await expect(page.getByText("Turn silence: 4.1 s")).toBeVisible();
  await page.getByRole("switch", { name: "Show latency per bubble" }).click();
  await page.getByRole("switch", { name: "Show speaker labels" }).click();
  await page.reload();
  await page.getByRole("navigation").getByRole("button", { name: "Lab" }).click();
  await button(page, "Start").click();
  // The bar belongs to a session started after the reload, so it proves that the stored value is
  // used and not just shown in the settings.
  await expect(page.getByRole("progressbar")).toHaveAccessibleName(/4\.1 seconds$/);
  await button(page, "End session").click();
  await field(page).fill(pain.text);
  // An earlier press would count as a double press.
  await page.waitForTimeout(400);
  await button(page, "Send").click();
  // Both switches were turned on before the reload, so the label and the latency here show that
  // they were kept as well.
  await expect(bubbles(page)).toContainText("Typed input");
  await expect(page.getByTestId("lab-bubble-latency")).toContainText(/Translation \d+ ms/);
});
