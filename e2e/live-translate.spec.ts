/*
 * Plays whole conversations between the two sides of the live translation screen, the driver
 * starting with English and the responder with Spanish, typed or through a simulated microphone.
 * Sentences and server rules are queued before the step that uses them. A translation without a
 * prepared answer comes back as the text followed by the target language in brackets, which lets
 * tests tell which language a result belongs to. The recorded requests then show how often
 * something was translated or spoken, also across reloads and the browser's history.
 */
import { waysTogether } from "../server/hubs/ways";
import { button } from "./button";
import { expect, type Page, sentence, silence, test } from "./microphone";
import type { Control } from "./fixtures";
import { signIn } from "./signIn";

const side = (page: Page, role: "driver" | "responder") =>
  page.getByTestId(`live-translate-${role}`).last();
const result = (page: Page) => page.getByTestId("live-translate-result").last();

/**
 * The checks for English and Spanish are also a precondition: the expected translations below
 * depend on this pair.
 */
async function openTab(page: Page) {
  await signIn(page, "bo@clinic.example");
  await page.getByRole("navigation").getByRole("button", { name: "Live translate" }).click();
  await expect(side(page, "driver")).toContainText("English");
  await expect(side(page, "responder")).toContainText("Spanish");
}

async function type(page: Page, text: string) {
  await page.getByRole("textbox").last().fill(text);
  await page.getByTestId("live-translate-submit").last().click();
}

/** Waits for the recognized text, then ends the turn. */
async function finishSpeaking(page: Page, text: string) {
  await expect(page.getByText(text)).toBeVisible({ timeout: 20_000 });
  const stop = page.getByTestId("microphone-stop");
  // On a busy machine the following silence may end the turn before the press.
  await stop.click({ timeout: 5000 }).catch(() => expect(stop).toHaveCount(0));
}

/**
 * Gives the request bodies in the order of the server's log, so at(-1) is the latest and the
 * length tells how often something was requested.
 */
const asked = async (control: Control, what: "translate" | "text-to-speech") =>
  (await control.requests("POST", `/api/live-translation/${what}`)).map(
    ({ body }) => body as Record<string, unknown>,
  );

test("Enter ends a spoken turn while nothing has the focus", async ({ page, microphone }) => {
  // Nine sentences in a row keep the speech going, so that Enter ends the turn and not a silence.
  await microphone.hears(...Array.from({ length: 9 }, () => sentence("Where does it hurt?")));
  await openTab(page);
  await page.getByTestId("microphone-driver").click();
  await expect(page.getByText("Where does it hurt?")).toBeVisible();
  await page.keyboard.press("Enter");
  // Depending on how much of the next sentence was heard by then.
  await expect(result(page)).toContainText(/¿Dónde le duele\?| \[es /, { timeout: 8000 });
});

test("a typed turn is translated and spoken, and the other side can reply", async ({
  page,
  control,
}) => {
  await control.texts([
    { text: "I will examine your stomach.", target: "es", translatedText: "Voy a examinarle." },
    { text: "Tengo miedo.", target: "en", translatedText: "I am afraid." },
  ]);
  await openTab(page);
  await side(page, "driver").getByText("Type here").click();
  await type(page, "I will examine your stomach.");
  await expect(result(page)).toHaveText("Voy a examinarle.");
  await expect(result(page)).toHaveAttribute("lang", "es-ES");
  await expect(side(page, "driver")).toContainText("I will examine your stomach.");
  // With an array, toMatchObject also checks the length: exactly one thing has been spoken, while
  // further fields of the request are ignored.
  await expect
    .poll(() => asked(control, "text-to-speech"))
    .toMatchObject([{ text: "Voy a examinarle.", cultureCode: "es-ES" }]);

  await side(page, "responder").getByRole("button", { name: "New translation" }).click();
  await type(page, "Tengo miedo.");
  await expect(result(page)).toHaveText("I am afraid.");
  await expect(side(page, "responder")).toContainText("Tengo miedo.");
  await expect
    .poll(async () => (await asked(control, "text-to-speech")).at(-1))
    .toMatchObject({ text: "I am afraid." });
  expect(await asked(control, "translate")).toHaveLength(2);

  // A corrected text is translated again.
  await button(page, "Edit").last().click();
  const field = page.getByRole("textbox").last();
  await expect(field).toHaveValue("Tengo miedo.");
  // Typed without a click into the field: "Edit" must have put the focus there, with the caret
  // behind the text.
  await page.keyboard.type(" Mucho.");
  await expect(field).toHaveValue("Tengo miedo. Mucho.");
  await type(page, "Tengo frío.");
  await expect(result(page)).toContainText("Tengo frío. [en");
  await button(page, "Done").last().click();
  await expect(side(page, "driver")).toContainText("Type here");
  await expect(button(page, "Done")).toHaveCount(0);
});

// The empty list runs the test once with the hub's usual behaviour, then it runs once for each
// entry of the shared list.
for (const ways of [[], ...waysTogether["live-transcription"]])
  test(`both sides speak, and each hears the translation: ${ways.join(", ") || "usual hub"}`, async ({
    page,
    control,
    microphone,
  }) => {
    const hear = async (text: string, languageCode: string) => {
      await microphone.hears(silence(300), sentence(text, languageCode));
      // If the hub never sends the final text, the recording is transcribed instead.
      const said = { text, languageCode };
      if (ways.includes("losesLastText")) await control.utterances([said, said]);
    };
    await control.hubWays(ways);
    await hear("The doctor comes at ten.", "en-US");
    await openTab(page);
    await page.getByTestId("microphone-driver").click();
    await finishSpeaking(page, "The doctor comes at ten.");
    await expect(result(page)).toContainText("The doctor comes at ten. [es");

    // Queued after the first turn is finished, so this sentence can't be heard by the driver's
    // microphone.
    await hear("Me siento mejor hoy.", "es-ES");
    await page.getByTestId("microphone-responder").last().click();
    await finishSpeaking(page, "Me siento mejor hoy.");
    await expect(result(page)).toContainText("Me siento mejor hoy. [en");
    // Equality with two entries means one spoken translation per turn, in the order of the turns.
    await expect
      .poll(async () => (await asked(control, "text-to-speech")).map(({ text }) => text))
      .toEqual([
        expect.stringContaining("The doctor comes at ten."),
        expect.stringContaining("Me siento mejor hoy."),
      ]);
  });

test("a verified phrase replaces the machine translation, and an uncertain translation is withheld and explained", async ({
  page,
  control,
}) => {
  // The threshold is a percentage and the score a fraction: 0.79 is 79, just below 80, so this
  // translation has to be withheld.
  await control.patch("organizations", 1, {
    settings: [{ name: "LiveTranslateAccuracyThreshold", value: "80" }],
  });
  await control.texts([{ text: "Odd words", translatedText: "Falsch", accuracyScore: 0.79 }]);
  const recording = "/api/label/101/es-ES/sound";
  // Only the first attempt fails. The expected statuses 500 and 200 show that the recording is
  // requested again.
  await control.next({ path: recording, status: 500 });
  await openTab(page);
  await side(page, "driver").getByText("Type here").click();
  // Matches the phrase although the capital letter and the question mark are missing.
  await type(page, "where does it hurt");
  await expect(result(page)).toHaveText("¿Dónde le duele?");
  await expect(page.getByText("Verified phrase", { exact: true })).toBeVisible();
  await expect
    .poll(async () => (await control.requests("GET", recording)).map(({ status }) => status))
    .toEqual([500, 200]);
  expect(await asked(control, "text-to-speech")).toEqual([]);

  // A match whose variants hold no text: a null entry and one with nothing but a type. It must not
  // count as a verified phrase, so the machine translation and its score decide.
  const broken = { id: 101, variants: [null, { type: "Neutral" }] };
  await control.next({
    path: "/api/live-translation/get-exact-matching-phrases",
    status: 200,
    body: { exactMatchedSourceLabel: broken, exactMatchedTargetLabel: broken },
  });
  await side(page, "driver").getByRole("button", { name: "New translation" }).click();
  await type(page, "Odd words");
  await expect(page.getByText("Not shown: the translation may be wrong")).toBeVisible();
  await expect(page.getByText("Falsch")).toHaveCount(0);
  await button(page, "Translation not shown").click();
  await page.getByRole("alertdialog").getByRole("button").click();
  expect(await asked(control, "text-to-speech")).toEqual([]);
});

test("a late translation never appears under another language, and a failed one can be retried", async ({
  page,
  control,
}) => {
  const path = "/api/live-translation/translate";
  await openTab(page);
  await side(page, "driver").getByText("Type here").click();
  // Delays the Spanish translation, so the switch to Swedish happens while it is pending.
  await control.next({ path, delayMs: 4000 });
  await type(page, "Please wait outside.");
  await side(page, "responder")
    .getByRole("button", { name: /Spanish/ })
    .click();
  await page.getByTestId("language-option-sv-SE").first().click();
  await expect(result(page)).toContainText("Please wait outside. [sv");
  const translated = await result(page).textContent();
  // By the end of these 4 seconds the delayed response is in, and the Swedish text must be
  // unchanged.
  await page.waitForTimeout(4000);
  await expect(result(page)).toHaveText(translated!);

  await control.next({ path, status: 500, times: 2 });
  await side(page, "driver").getByRole("button", { name: "New translation" }).click();
  await type(page, "Come in.");
  await expect(page.getByText("This couldn’t be translated. Please try again.")).toBeVisible();
  await button(page, "Try again").click();
  await expect(result(page)).toContainText("Come in. [sv");

  await side(page, "driver").getByRole("button", { name: "New translation" }).click();
  await page.context().setOffline(true);
  await type(page, "Sit down.");
  await expect(page.getByText(/You seem to be offline/)).toBeVisible();
  // Nothing is pressed after this: the translation has to start by itself when the connection is
  // back.
  await page.context().setOffline(false);
  await expect(result(page)).toContainText("Sit down. [sv");
});

test("hands-free mode accepts a typed turn, and Done returns to the tab in that mode", async ({
  page,
}) => {
  await openTab(page);
  await button(page, "Hands-free").click();
  await expect(page.getByTestId("microphone-driver")).toHaveCount(0);
  await expect(button(page, "Start hands-free conversation")).toBeVisible();
  await side(page, "driver").getByText("Type here").click();
  await type(page, "Please sit down.");
  await expect(page).toHaveURL(/hands-free-output.*recognizerMode=conversation_transcriber/);
  await expect(page.getByTestId("bubble-driver")).toContainText("Please sit down. [es");
  // A reload ends the conversation on screen; the bubble isn't restored.
  await page.reload();
  await expect(side(page, "driver")).toBeVisible();
  await expect(page.getByTestId("bubble-driver")).toHaveCount(0);
  await button(page, "Done").click();
  await expect(page).toHaveURL("/live-translate");
  // "Take turns" is on offer because Done kept the hands-free mode.
  await button(page, "Take turns").click();
  await expect(page.getByTestId("microphone-driver")).toBeVisible();
});

test("a patient answers a phrase by voice, and Done returns to the phrase", async ({
  page,
  microphone,
}) => {
  await microphone.hears(silence(300), sentence("Desde ayer por la noche.", "es-ES"));
  await signIn(page, "bo@clinic.example");
  // The goto below loads a new page, so the sign-in has to be complete first.
  await expect(page.getByRole("navigation")).toBeVisible();
  await page.goto("/library/content-group-area?contentGroupId=12");
  await page.getByRole("menuitem", { name: "Where does it hurt?", exact: true }).click();
  await button(page, "Live translate").first().click();
  // No microphone button is pressed before: coming from a phrase, the patient's turn starts at
  // once.
  await finishSpeaking(page, "Desde ayer por la noche.");
  await expect(result(page)).toContainText("Desde ayer por la noche. [en");
  await side(page, "responder").getByRole("button", { name: "New translation" }).click();
  await type(page, "Aquí.");
  await expect(result(page)).toContainText("Aquí. [en");
  // Two turns have been taken since, but Done goes straight to the phrase and not to the previous
  // turn.
  await button(page, "Done").last().click();
  await expect(page).toHaveURL(/content-group-area\?contentGroupId=12/);
  await expect(page.getByText("¿Dónde le duele?")).toBeVisible();
});

test("neither a reload nor the browser's back button plays anything twice", async ({
  page,
  control,
}) => {
  // A locator is resolved at each use, so it can be made before the field exists and follows it
  // from turn to turn.
  const field = page.getByRole("textbox").last();
  await openTab(page);
  await side(page, "driver").getByText("Type here").click();
  await type(page, "Please sit down.");
  await expect(result(page)).toContainText("Please sit down. [es");
  await expect.poll(() => asked(control, "text-to-speech")).toHaveLength(1);
  // The translation on screen is lost with the reload, and typing the text again is a new turn.
  // That makes the second request for speech legitimate.
  await page.reload();
  await expect(field).toHaveValue("");
  await type(page, "Please sit down.");
  await expect(result(page)).toContainText("Please sit down. [es");
  await expect.poll(() => asked(control, "text-to-speech")).toHaveLength(2);

  await side(page, "driver").getByRole("button", { name: "New translation" }).click();
  // Text given up on one side must not turn up in the other side's field.
  await field.fill("Given up");
  await button(page, "Go back").last().click();
  await side(page, "responder").getByRole("button", { name: "New translation" }).click();
  await expect(field).toHaveValue("");
  await type(page, "Gracias.");
  await expect(result(page)).toContainText("Gracias. [en");
  await expect.poll(() => asked(control, "text-to-speech")).toHaveLength(3);
  // Back shows the sent text for editing, forward its translation; neither may speak, so the count
  // stays at 3.
  await page.goBack();
  await expect(field).toHaveValue("Gracias.");
  await page.goForward();
  await expect(result(page)).toContainText("Gracias. [en");
  // Nothing was said a second time.
  expect((await asked(control, "text-to-speech")).map(({ text }) => text)).toEqual([
    expect.stringContaining("Please sit down."),
    expect.stringContaining("Please sit down."),
    expect.stringContaining("Gracias."),
  ]);
  await button(page, "Done").last().click();
  await expect(side(page, "driver")).toContainText("Type here");
});

test("a copied address carries no text to another tab or to the next user", async ({ page }) => {
  await openTab(page);
  await side(page, "driver").getByText("Type here").click();
  await type(page, "Please sit down.");
  await expect(result(page)).toContainText("Please sit down. [es");
  const address = page.url();
  expect(address).not.toContain("sit");
  // A tab in the same context shares cookies and local storage with the first, but not its session
  // storage.
  const elsewhere = await page.context().newPage();
  await elsewhere.goto(address);
  await expect(elsewhere.getByRole("textbox")).toHaveValue("");
  await elsewhere.close();

  await page.goto("/settings");
  await button(page, "Sign out").click();
  await expect(button(page, "Create free account")).toBeVisible();
  await signIn(page, "bo@clinic.example");
  await expect(page.getByRole("navigation")).toBeVisible();
  // Same tab as before, so whatever the first user left in its session storage could still be
  // there.
  await page.goto(address);
  await expect(page.getByRole("textbox").last()).toHaveValue("");
});

test("the browser's back and forward buttons open no microphone, and never mix up texts and translations", async ({
  page,
  control,
  microphone,
}) => {
  const field = page.getByRole("textbox").last();
  await openTab(page);
  await side(page, "driver").getByText("Type here").click();
  await type(page, "Please sit down.");
  await expect(result(page)).toContainText("Please sit down. [es");
  await page.goBack();
  // This draft isn't sent. Forward must still show the translation together with the text it
  // belongs to, and back must bring the draft up again.
  await field.fill("Please st");
  await page.goForward();
  await expect(result(page)).toContainText("Please sit down. [es");
  await expect(side(page, "driver")).toContainText("Please sit down.");
  await page.goBack();
  await expect(field).toHaveValue("Please st");
  await page.goBack();
  await expect(page).toHaveURL("/live-translate");
  // One request in spite of all the moves: going forward shows the translation from before.
  expect(await asked(control, "translate")).toHaveLength(1);

  await microphone.hears(silence(300), sentence("Me duele mucho la cabeza desde ayer", "es-ES"));
  await page.getByTestId("microphone-responder").click();
  await expect(page.getByText(/^Me duele/)).toBeVisible({ timeout: 20_000 });
  // Leaves while the turn is still running. Going forward then offers an empty text field instead
  // of listening again.
  await page.goBack();
  await expect(page).toHaveURL("/live-translate");
  await page.goForward();
  await expect(field).toHaveValue("");
  await expect(page.getByTestId("microphone-stop")).toHaveCount(0);
  await type(page, "Gracias.");
  await expect(result(page)).toContainText("Gracias. [en");
});

test("a text that is too long is cut, and the user is told", async ({ page }) => {
  const field = page.getByRole("textbox").last();
  await openTab(page);
  await side(page, "driver").getByText("Type here").click();
  // 33 times 15 characters make 495, which leaves room for 5.
  await field.fill(`${"Take one pill. ".repeat(33)}`);
  await field.evaluate((area: HTMLTextAreaElement) => area.setSelectionRange(0, 0));
  // Inserts like typing at the caret, at the very start. Of the 20 characters just "Never" fits;
  // the text already there is kept and the insertion is cut.
  await page.evaluate(() => document.execCommand("insertText", false, "Never with alcohol. "));
  await expect(field).toHaveValue(/^Never/);
  const notice = page.getByText(/That was too long/);
  await expect(notice).toBeVisible();
  await expect(page.getByText("500/500")).toBeVisible();
  // The caret stands behind the 5 inserted characters, not at the end of the text.
  expect(await field.evaluate((area: HTMLTextAreaElement) => area.selectionStart)).toBe(5);
  await field.fill("Take one pill.");
  await expect(notice).toHaveCount(0);
});
