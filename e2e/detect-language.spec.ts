/*
 * Drives the app's language detection by voice in a browser, with a made-up microphone signal and
 * a test server whose replies can be delayed or failed. Each test sets what the microphone hears,
 * signs in, reaches the screen through the library or by its address, records, and checks the
 * result. The server's record of requests shows what was uploaded. Sounds and prepared replies
 * must be set before the recording that uses them.
 */
import { signIn } from "./signIn";
import { expect, noise, type Page, sentence, silence, test } from "./microphone";

const path = "/api/language-detection/audio";
/**
 * Takes the first match, because Playwright refuses to act on a locator that matches several
 * elements.
 */
const heading = (page: Page, name: string) =>
  page.getByRole("heading", { name, exact: true }).first();
const microphoneButton = (page: Page) => page.getByRole("button", { name: "Start listening" });

async function speakBriefly(page: Page) {
  const done = page.getByRole("button", { name: "Done" });
  await expect(done).toBeVisible();
  // Long enough to give a sample, yet well below the six seconds after which it is sent
  // automatically, so the press on Done is what ends it.
  await page.waitForTimeout(2200);
  await done.click();
}

async function openFromLanguages(page: Page) {
  await signIn(page, "bo@clinic.example");
  await page.getByRole("navigation").getByRole("button", { name: "Library", exact: true }).click();
  await page.getByRole("button", { name: /Spanish/ }).click();
  await page.getByRole("button", { name: "Detect language by voice" }).click();
  await expect(heading(page, "Detect language")).toBeVisible();
}

test("records a patient for a moment and selects their language", async ({
  page,
  control,
  microphone,
}) => {
  await microphone.hears(silence(300), sentence("Estou com dor de cabeça.", "pt-BR"));
  await openFromLanguages(page);
  await microphoneButton(page).click();
  await expect(page.getByRole("button", { name: "Done" })).toBeVisible();
  // The sample is sent automatically after six seconds.
  await expect(heading(page, "Possible languages")).toBeVisible({ timeout: 20_000 });
  await expect(page.getByText("93%")).toBeVisible();
  const [asked] = await control.requests("POST", path);
  // Splits off the sound, so that the comparison below covers the remaining fields and fails on an
  // extra one.
  const { base64, ...file } = asked!.body as { base64: string };
  expect(file).toEqual({ name: "file", fileName: "audio.wav", contentType: "audio/wav" });
  // A plain WAV header has 44 bytes, and 32,000 bytes hold one second: a file of 192,044 bytes
  // gives 6 seconds.
  const seconds = (Buffer.from(base64, "base64").length - 44) / 32_000;
  expect(seconds).toBeGreaterThan(5.5);

  // The list offers the language, and the dialog that follows asks for its regional variant.
  await page.getByRole("listitem").getByRole("button", { name: "Portuguese", exact: true }).click();
  await page.getByRole("dialog").getByText("Brazilian Portuguese").click();
  // The language list that opened this screen closes as well.
  await expect(page).toHaveURL("/library");
  await expect(page.getByRole("button", { name: /Portuguese/ })).toBeVisible();
});

test("keeps a sample until it is sent, and says when no language was detected", async ({
  page,
  control,
  microphone,
}) => {
  await microphone.hears(noise(3000));
  // The reply takes 14 seconds, but the press on "Try again" below waits 13 at most. The alert
  // must therefore come from the app's own time limit, not from the status 500.
  await control.next({ path, delayMs: 14_000, status: 500 });
  await signIn(page, "bo@clinic.example");
  // Signing in has to be finished before the next line loads the app anew.
  await expect(page.getByRole("navigation")).toBeVisible();
  await page.goto("/detect-language");
  await microphoneButton(page).click();
  await speakBriefly(page);
  await page
    .getByRole("alertdialog")
    .getByRole("button", { name: "Try again" })
    .click({ timeout: 13_000 });
  await expect(page.getByText("93%")).toBeVisible();
  // Polls, because the record of the delayed request may appear later than the result on the
  // screen.
  await expect.poll(async () => (await control.requests("POST", path)).length).toBe(2);
  const [first, second] = await control.requests("POST", path);
  // Equal bodies prove that the retry sent the kept sample and not a new recording.
  expect(second?.body).toEqual(first?.body);

  // Without any sounds the next recording has nothing in which a language could be detected.
  await microphone.hears();
  await microphoneButton(page).click();
  await expect(heading(page, "Detect language")).toBeVisible();
  await speakBriefly(page);
  await expect(page.getByText("We couldn’t recognize the language")).toBeVisible();
});

test("offers languages with verified phrases even without the right to live translation", async ({
  page,
  microphone,
}) => {
  await microphone.hears(noise(3000));
  await signIn(page, "tom@west.example");
  await expect(page.getByRole("navigation")).toBeVisible();
  await page.goto("/detect-language");
  await microphoneButton(page).click();
  await speakBriefly(page);
  await expect(page.getByText("93%")).toBeVisible();
});
