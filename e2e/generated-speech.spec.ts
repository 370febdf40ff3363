/*
 * Plays generated speech from the gallery and follows the visible status of two texts while
 * replies are failed or delayed. The number of requests shows whether a replay used the network.
 */
import { expect, type Page, test } from "./fixtures";
import { signIn } from "./signIn";

const SPEECH = "/api/live-translation/text-to-speech";
/**
 * Position 0 is the English text and 1 the Spanish one.
 */
const playButton = (page: Page, place: number) =>
  page.getByRole("button", { name: "Play Pause" }).nth(place);
const status = (page: Page, text: string) => page.getByText(text, { exact: true });

test("generated speech plays one text at a time, and reports a failure", async ({
  page,
  control,
}) => {
  await signIn(page, "lea@west.example");
  await expect(page.getByRole("navigation")).toBeVisible();
  await page.goto("/gallery");
  await page.getByRole("button", { name: "Live translate" }).click();

  await control.next({ path: SPEECH, status: 500, delayMs: 400, times: 2 });
  await playButton(page, 0).click();
  await page.getByRole("alertdialog").getByRole("button").click();
  await expect(status(page, "English: idle")).toBeVisible();

  // The second text replaces the first, which is still loading.
  await control.next({ path: SPEECH, delayMs: 1000, times: 2 });
  await playButton(page, 0).click();
  await expect(status(page, "English: generatingAudio")).toBeVisible();
  await playButton(page, 1).click();
  await expect(status(page, "English: idle")).toBeVisible();
  await expect(status(page, "Spanish: playingAudio")).toBeVisible();
  // A press on the text that is playing stops it.
  await playButton(page, 1).click();
  await expect(status(page, "Spanish: idle")).toBeVisible();

  // After it has played to its end, it is replayed without the network.
  await playButton(page, 0).click();
  await expect(status(page, "English: playingAudio")).toBeVisible();
  // Waits for the natural end, since the replay depends on a complete playback.
  await expect(status(page, "English: idle")).toBeVisible();
  // Counts only these: the server logs the stopped request at any time in between.
  const countAsked = async () =>
    (await control.requests("POST", SPEECH)).filter(
      ({ body }) => (body as { text: string }).text === "Where does it hurt?",
    ).length;
  // Taken after the first full playback, so an unchanged count proves that the replay asked for
  // nothing.
  const asked = await countAsked();
  await playButton(page, 0).click();
  await expect(status(page, "English: playingAudio")).toBeVisible();
  expect(await countAsked()).toBe(asked);
});
