/*
 * Defines end-to-end tests of hands-free conversations, registered by calling
 * describeConversations, and the helpers they share. A typical test sets what the microphone will
 * hear, signs in and opens the tab with openTab, begins with start, and then follows the bubbles
 * on the page. What the page doesn't show is checked through control: told reads the app's calls
 * to the hub, and spoken its requests for speech. The sounds run on a timeline of silences and
 * sentences, so each silence has to leave the app enough time for what the test expects before the
 * next sentence.
 */
import { waysTogether } from "../server/hubs/ways";
import type { Locator } from "@playwright/test";
import { button } from "./button";
import type { Control } from "./fixtures";
import { expect, type Page, sentence, silence, test } from "./microphone";
import { signIn } from "./signIn";

/** The pulse behind the hands-free button. */
const pulse = (page: Page) => page.getByTestId("hands-free-listening");
const driver = (page: Page) => page.getByTestId("bubble-driver");
const responder = (page: Page) => page.getByTestId("bubble-responder");
/**
 * More than one such button can be in the page. Playwright refuses to click a locator with several
 * matches, so last() picks one.
 */
export const startButton = (page: Page) => button(page, "Start hands-free conversation").last();
const stopButton = (page: Page) => button(page, "Stop hands-free conversation");
const autoplay = (page: Page) =>
  page.getByRole("switch", { name: "Play audio automatically" }).last();

/**
 * Returns the assertion's promise, so callers have to await it. It retries until the pulse is
 * visible or the timeout fails the test.
 */
const isListening = (page: Page) => expect(pulse(page)).toBeVisible();
/** Waits until one of the speaker's bubbles is played. */
const isHeard = (bubble: Locator) =>
  expect(bubble.getByTestId("play-button-playingAudio")).toBeVisible();

/** The arguments of the app's calls to the hub, by the name of the call. */
async function told<T = Record<string, unknown>>(control: Control, target: string): Promise<T[]> {
  const messages = await control.hubMessages("hands-free");
  return messages.flatMap(({ direction, message }) => {
    const call = message as { target?: string; arguments?: T[] };
    // Gives one entry for each matching call, so tests can count calls by the length of the
    // result. A call without arguments counts too, as undefined.
    return direction === "in" && call.target === target ? [call.arguments?.[0] as T] : [];
  });
}

/** The texts whose speech the app has requested. The phone app streams it. */
const spoken = async (control: Control) =>
  (await control.requests("POST")).flatMap(({ path, body }) =>
    path.includes("/text-to-speech") ? [(body as { text: string }).text] : [],
  );

/**
 * Returns once the start button is enabled, so start can follow at once. Whatever must be in place
 * when the page loads, such as init scripts, has to be set up before this call.
 */
export async function openTab(page: Page) {
  await signIn(page, "bo@clinic.example");
  await page.getByRole("navigation").getByRole("button", { name: "Live translate" }).click();
  await button(page, "Hands-free").click();
  await expect(startButton(page)).toBeEnabled();
}

/**
 * Fits the first conversation after signing in, where a notice has to be confirmed with "Got it"
 * before the microphone opens. The second conversation in the test of typed turns presses the
 * start button alone.
 */
export async function start(page: Page) {
  await startButton(page).click();
  await button(page, "Got it").click();
  await isListening(page);
}

const pain = sentence("Where does it hurt?");
const head = sentence("Me duele la cabeza.", "es-ES");
/** Covers the start cue. Speech before its end isn't heard. */
const startTime = silence(3000);
/** Covers the translation of a sentence and its speech, on a busy machine. */
const answerTime = silence(11_000);

/** Each runs in the web app and in the phone app. */
export function describeConversations() {
  test("two speakers read and hear each other's translations", async ({
    page,
    control,
    microphone,
  }) => {
    // The second sentence has to wait for answerTime, because the first translation is still being
    // made and played until then.
    await microphone.hears(startTime, pain, answerTime, head);
    await openTab(page);
    await start(page);
    await expect(page.getByText("Hable ahora")).toBeVisible();
    await expect(driver(page)).toContainText("¿Dónde le duele?");
    await isHeard(driver(page));
    // Listening again after the playback is what lets the second sentence be heard, so this is
    // checked between the two turns.
    await isListening(page);
    await expect(responder(page)).toContainText("Me duele la cabeza.");
    await isHeard(responder(page));
    await isListening(page);
    // The exact list also rules out a second request for the same text and a wrong order.
    expect(await spoken(control)).toEqual(["¿Dónde le duele?", "My head hurts."]);
    expect(await told(control, "HandsFreePlaybackCompleted")).toHaveLength(2);

    await button(page, "Done").click();
    await expect(button(page, "Hands-free")).toHaveAttribute("aria-pressed", "true");
    // The call may reach the hub after the page has changed, so this polls instead of reading
    // once.
    await expect.poll(() => told(control, "StopSession")).toHaveLength(1);
  });

  // Registers one test for each combination of ways, with the combination in its title, so that a
  // failure shows which one broke.
  for (const ways of waysTogether["hands-free"])
    test(`both speakers read and hear the translations also with a hub that ${ways.join(", ")}`, async ({
      page,
      control,
      microphone,
    }) => {
      // Set before the tab is opened, so the hub already behaves this way when the conversation
      // starts.
      await control.hubWays(ways);
      await microphone.hears(startTime, pain, answerTime, head);
      await openTab(page);
      await start(page);
      await expect(driver(page)).toContainText("¿Dónde le duele?");
      await isHeard(driver(page));
      await expect(responder(page)).toContainText("Me duele la cabeza.");
      const whole = ["¿Dónde le duele?", "My head hurts."];
      // Other texts are ignored, so a hub that leads to extra requests for parts of a sentence
      // still passes: "¿Dónde", "¿Dónde le duele?", "My head hurts." is filtered to the two whole
      // sentences. A whole sentence requested twice, or in the wrong order, fails.
      await expect
        .poll(async () => (await spoken(control)).filter((text) => whole.includes(text)))
        .toEqual(whole);
      await isListening(page);
      // Exactly one bubble for each speaker: a turn that was split or shown twice would raise the
      // count.
      await expect(driver(page).or(responder(page))).toHaveCount(2);
    });

  test("without autoplay the microphone reopens at once, until autoplay is switched on", async ({
    page,
    control,
    microphone,
  }) => {
    const tired = sentence("Are you tired?");
    // Nothing is played at first, so 4 seconds are enough between the first two sentences. The 8
    // seconds before the third leave time to switch autoplay on.
    await microphone.hears(startTime, pain, silence(4000), head, silence(8000), tired);
    await openTab(page);
    await autoplay(page).click();
    await expect(autoplay(page)).not.toBeChecked();
    await start(page);
    await expect(responder(page)).toContainText("My head hurts.");
    // Checked after the second translation is shown, so both turns had their chance to request
    // speech.
    expect(await spoken(control)).toEqual([]);

    await autoplay(page).click();
    await expect(autoplay(page)).toBeChecked();
    // Matching an array also compares its length, so exactly one such call is allowed. Switching
    // autoplay off before the start must not have led to another.
    expect(await told(control, "SetAutoplayEnabled")).toMatchObject([
      { autoplayEnabled: true, clientSequence: 1 },
    ]);
    await expect(driver(page).last()).toContainText("Are you tired?");
    // Two bubbles match here, but the locator inside them must find a single playing button, so
    // this also fails if both play at once.
    await isHeard(driver(page));
  });

  test("a clause with a verified translation is shown and spoken with it", async ({
    page,
    control,
    microphone,
  }) => {
    await microphone.hears(startTime, sentence("Good morning. Do you have pain?"));
    await openTab(page);
    await start(page);
    // The text stops before the ending of the adjective, so "dolorido" and "dolorida" both pass.
    await expect(driver(page)).toContainText("¿Está dolorid");
    await isHeard(driver(page));
    // The texts are joined, so it doesn't matter which of the requests contained the clause.
    expect((await spoken(control)).join(" ")).toContain("¿Está dolorid");
  });

  test("a wrong sentence can be discarded, which stops its speech, and a right one can be replayed", async ({
    page,
    control,
    microphone,
  }) => {
    const wrong = sentence("I will now give you a lot of that for your other leg.");
    await microphone.hears(startTime, wrong, answerTime, pain);
    await openTab(page);
    await start(page);
    // The speech has to be playing before the bubble is discarded, or there would be no playback
    // to cancel and to report below.
    await isHeard(driver(page));
    await button(page, "Discard this message").click();
    await expect(driver(page)).toHaveCount(0);
    await isListening(page);
    expect(await told(control, "HandsFreePlaybackFailed")).toMatchObject([
      { reason: "client_playback_cancelled" },
    ]);

    await expect(driver(page)).toContainText("¿Dónde le duele?");
    await isHeard(driver(page));
    await isListening(page);
    // The double click has to act as one press, since the bubble is expected to be playing after
    // it.
    await button(page, "Play Pause").dblclick();
    await isHeard(driver(page));
    await isListening(page);
    // The hub was told of one playback only, not of the replay.
    expect(await told(control, "HandsFreePlaybackCompleted")).toHaveLength(1);
  });

  test("a typed turn joins the conversation, which can then go on", async ({
    page,
    control,
    microphone,
  }) => {
    await microphone.hears(startTime, pain);
    await openTab(page);
    await start(page);
    await isHeard(driver(page));
    await stopButton(page).click();
    const answer = page.getByTestId("live-translate-responder").last().getByText("Escriba aquí");
    // The boxes of the tab behind are in the page as well, so this waits for the conversation's own.
    await expect(answer).toBeVisible();
    await answer.click();
    await page.getByRole("textbox").last().fill(head.text);
    await page.getByTestId("live-translate-submit").last().click();
    await expect(responder(page)).toContainText("My head hurts.");
    await expect(driver(page)).toContainText("¿Dónde le duele?");
    // The typed answer is spoken as well, although the microphone was stopped before it.
    await expect.poll(() => spoken(control)).toContain("My head hurts.");

    const tired = sentence("Are you tired?");
    // Gives the next conversation its own sounds, beginning with a new silence for its start cue.
    await microphone.hears(startTime, tired);
    await startButton(page).click();
    await expect(driver(page).last()).toContainText(tired.text);
    await expect(driver(page)).toHaveCount(2);
    const conversations = await told(control, "StartSession");
    // Counts different ids instead of calls, because one conversation may announce itself more
    // than once. Two ids show that the second start opened a new conversation, although the
    // bubbles of the first are still there.
    expect(new Set(conversations.map(({ clientSessionId }) => clientSessionId)).size).toBe(2);
  });

  test("a long conversation keeps its newest bubble in view, but stays where the user has scrolled to", async ({
    page,
    control,
    microphone,
  }) => {
    // Nothing is spoken in this test, as the turns come straight from the hub through say.
    await microphone.hears();
    const say = (place: number) =>
      control.hub("hands-free", "send", {
        target: "HandsFreeTurnFinalized",
        arguments: [
          {
            turnId: `turn-${place}`,
            sourceText: `Sentence ${place}.`,
            translatedText: `Frase ${place}.`,
            speaker: "driver",
            speakerId: "Guest-1",
            languageCode: "en-US",
          },
        ],
      });
    await openTab(page);
    // With autoplay off, the 60 turns don't have to be played one after the other.
    await autoplay(page).click();
    await start(page);
    for (let place = 1; place <= 60; place++) await say(place);
    await expect(driver(page).last()).toContainText("Frase 60.");
    await expect(driver(page).last()).toBeInViewport({ ratio: 0.99 });

    // The wheel acts at the position of the pointer, so the pointer has to be over the
    // conversation first.
    await driver(page).last().hover();
    await page.mouse.wheel(0, -1500);
    const earlier = driver(page).filter({ hasText: "Frase 48." });
    await expect(earlier).toBeInViewport();
    await say(61);
    // The locator is evaluated anew, so last() now means the bubble of sentence 61, no longer that
    // of sentence 60.
    await expect(driver(page).last()).not.toBeInViewport();
    await expect(earlier).toBeInViewport();
  });

  test("a speaker who talks while the connection is broken is asked to repeat it, and heard on the new one", async ({
    page,
    control,
    microphone,
  }) => {
    await microphone.hears(startTime, pain, answerTime, head);
    await openTab(page);
    await start(page);
    // Waits for the first word, so that the connection breaks in the middle of the turn.
    await expect(driver(page)).toContainText("Where");
    await control.hub("hands-free", "drop");
    await expect(page.getByText("Please say it again")).toBeVisible();
    await isListening(page);
    // The second sentence starts 15 seconds after the conversation.
    await expect(responder(page)).toContainText("My head hurts.", { timeout: 30_000 });
    await expect(page.getByText("Please say it again")).toHaveCount(0);
    await isHeard(responder(page));
    // The interrupted sentence must not be spoken, not even after the reconnection.
    expect(await spoken(control)).toEqual(["My head hurts."]);
    const sessions = await told(control, "StartSession");
    // A reconnection may send StartSession again, but with the same id, so the set has one member
    // however many calls there were.
    expect(new Set(sessions.map(({ clientSessionId }) => clientSessionId)).size).toBe(1);
  });

  test("a conversation that can't reconnect ends and says so", async ({
    page,
    control,
    microphone,
  }) => {
    await microphone.hears(startTime, pain);
    await openTab(page);
    await start(page);
    await isHeard(driver(page));
    await isListening(page);
    // Has to be in place before the drop, or the first attempt to reconnect could succeed. The
    // high number of times makes the later attempts fail too.
    await control.next({ path: "/hubs/hands-free/negotiate", status: 503, times: 99 });
    await control.hub("hands-free", "drop");
    await expect(pulse(page)).toBeHidden();
    // The dialog appears after the app has given up reconnecting, which can take much longer than
    // the default timeout.
    await page.getByRole("alertdialog").getByRole("button").click({ timeout: 60_000 });
    await expect(startButton(page)).toBeEnabled();
    await expect(pulse(page)).toBeHidden();
    await expect(driver(page)).toContainText("¿Dónde le duele?");
  });

  test("the microphone closes behind another screen and after a reload", async ({
    page,
    control,
    microphone,
  }) => {
    await microphone.hears(startTime, pain);
    await openTab(page);
    await start(page);
    await isHeard(driver(page));
    await button(page, "Live translate: Settings").last().click();
    await expect.poll(() => told(control, "StopSession")).toHaveLength(1);
    await page.goBack();
    await expect(driver(page)).toContainText("¿Dónde le duele?");
    await expect(startButton(page)).toBeEnabled();

    await page.reload();
    // The phone app has no addresses, so it starts in its tab.
    await expect(startButton(page).or(button(page, "Hands-free"))).toBeEnabled();
    await expect(pulse(page)).toBeHidden();
    // One session in the whole test: neither coming back from the settings nor the reload may
    // start another by itself.
    expect(await told(control, "StartSession")).toHaveLength(1);
  });

  test("without the microphone the user stays where they can type", async ({ page, control }) => {
    // Init scripts run before the page's own, so this has to precede openTab. Both the permission
    // query and the request itself are refused, so the app meets the refusal whichever it uses
    // first.
    await page.addInitScript(() => {
      navigator.permissions.query = async () => ({ state: "denied" }) as PermissionStatus;
      navigator.mediaDevices.getUserMedia = () =>
        Promise.reject(new DOMException("Permission denied", "NotAllowedError"));
    });
    await openTab(page);
    await startButton(page).click();
    await page.getByRole("alertdialog").getByRole("button").first().click();
    await expect(startButton(page)).toBeEnabled();
    // The refusal has to be noticed before the hub is told of a conversation.
    expect(await told(control, "StartSession")).toEqual([]);
  });
}
