/*
 * Checks that texts, buttons and sheets stay within small or partly covered screens, also in
 * enlarged text. All tests but the one for landscape forms start with `open`, which signs in,
 * changes the stored settings and then loads live translation in the wanted size. The checks
 * measure which share of an element lies inside the viewport, since an element below the edge
 * still counts as visible. Anything that must act from the first page load, such as the imitated
 * keyboard or the microphone's input, is set up before `open`.
 */
import { button } from "./button";
import { expect, type Page, sentence, silence, test } from "./microphone";
import { signIn } from "./signIn";
import { savedTexts, saveTexts } from "./storedSession";

const settingsKey = "lumaro.state/settings";

/** Opens live translation with these settings already stored. */
async function open(page: Page, size: [width: number, height: number], settings: object) {
  await signIn(page, "bo@clinic.example");
  await expect(page.getByRole("navigation")).toBeVisible();
  // The app writes its settings some time after the start. Without this wait there might be no
  // record to change, and parsing it would fail.
  await expect.poll(async () => settingsKey in (await savedTexts(page))).toBe(true);
  await page.goto("/pages/faq");
  const record = JSON.parse((await savedTexts(page))[settingsKey]!) as { state: object };
  // Later arguments win, so `settings` can even override the flag for the introduction. Stored
  // settings that are not named stay as they are.
  Object.assign(record.state, { handsFreeIntroPopupShown: true }, settings);
  await saveTexts(page, { [settingsKey]: JSON.stringify(record) });
  await page.setViewportSize({ width: size[0], height: size[1] });
  await page.goto("/live-translate");
  await expect(page.getByTestId("live-translate-driver")).toBeVisible();
}

/**
 * The ratio of 0.99 tolerates fractions of a pixel. `last` picks one element where a text occurs
 * several times. The promise is returned, so callers must await it.
 */
const isWhole = (page: Page, text: string | RegExp) =>
  expect(page.getByText(text).last()).toBeInViewport({ ratio: 0.99 });

test("the whole translation fits below a long language name in large text", async ({ page }) => {
  await open(page, [320, 640], {
    textScaleMultiplier: 1.6,
    activeTargetLocale: "ar-SA",
    activeTargetLiveTranslateDialect: "ar-SA",
    targetGender: "Feminine",
  });
  await page.getByTestId("live-translate-driver").getByText("Type here").click();
  await page.getByRole("textbox").last().fill("Are you tired?");
  await page.getByTestId("live-translate-submit").last().click();
  const result = page.getByTestId("live-translate-result").last();
  // The text is checked before the position, because an empty or half-filled result would fit
  // easily. The expected Arabic is the feminine form, in line with `targetGender`.
  await expect(result).toHaveText("هل أنتِ متعبة؟");
  await expect(result).toBeInViewport({ ratio: 0.99 });
});

test("the submit button stays above an on-screen keyboard", async ({ page }) => {
  // As on tablets: the page keeps its height, and only a part of it is visible.
  await page.addInitScript(() => {
    // The real viewport is kept for its size. The replacement is an `EventTarget`, so the page can
    // listen to it as usual, and its height is computed at each reading: 1180 with 400 covered
    // gives 780.
    const real = window.visualViewport!;
    const view = Object.assign(new EventTarget(), { scale: 1, offsetTop: 0, covered: 0 });
    Object.defineProperty(view, "width", { get: () => real.width });
    Object.defineProperty(view, "height", { get: () => real.height - view.covered });
    Object.defineProperty(window, "visualViewport", { value: view });
  });
  const cover = (covered: number) =>
    page.evaluate((points) => {
      const view = window.visualViewport!;
      // Changing the number alone would notify nobody, so a resize event follows it.
      Object.assign(view, { covered: points }).dispatchEvent(new Event("resize"));
    }, covered);
  await open(page, [820, 1180], {});
  await page.getByTestId("live-translate-driver").getByText("Type here").click();
  await expect(page.getByRole("textbox").last()).toBeFocused();
  const lowerEnd = async () => {
    const box = await page.getByTestId("live-translate-submit").last().boundingBox();
    return box!.y + box!.height;
  };
  const before = await lowerEnd();
  await cover(400);
  // The keyboard leaves 780 of 1180 points, and the button must end above that line. If it ended
  // at 1150 before, the next check allows nothing at or above 730, while adding the height twice
  // would put it at 350.
  await expect.poll(lowerEnd).toBeLessThan(1180 - 400);
  // And no higher: the keyboard's height must not be added twice.
  expect(await lowerEnd()).toBeGreaterThan(before - 420);
  await cover(0);
  await expect.poll(lowerEnd).toBe(before);
});

for (const [width, height, textScaleMultiplier] of [
  [740, 330, 1],
  [320, 568, 2],
  [360, 640, 1.3],
  [390, 844, 2],
] as const)
  test(`both boxes show their hint and the warning on ${width} × ${height}, in text size ${textScaleMultiplier}`, async ({
    page,
  }) => {
    await open(page, [width, height], { textScaleMultiplier });
    await isWhole(page, "Type here, or tap the microphone");
    await isWhole(page, "Escriba aquí o toque el micrófono");
    await isWhole(page, "Machine translations can contain mistakes.");
    await isWhole(page, "Las traducciones automáticas pueden contener errores.");
    await button(page, "Machine translations can contain mistakes.").click();
    await button(page, "I understand").click();
    await button(page, "Hands-free").click();
    await expect(button(page, "Start hands-free conversation").last()).toBeInViewport({ ratio: 1 });
    await isWhole(page, "Type here, or tap the microphone");
  });

test("on a phone in landscape, forms show their button and sheets their edges", async ({
  page,
}) => {
  await page.setViewportSize({ width: 844, height: 390 });
  await page.goto("/");
  await button(page, "Sign in").click();
  await page.getByLabel("Email or username").fill("cleo@clinic.example");
  await button(page, "Continue").click();
  // The keys typed below go to whatever has the focus, so the field must have it first.
  await expect(page.getByRole("textbox", { name: "Password", exact: true })).toBeFocused();
  await expect(button(page, "Sign in")).toBeInViewport({ ratio: 1 });
  await page.keyboard.type("test1234");
  await page.keyboard.press("Enter");
  await expect(page.getByRole("navigation")).toBeVisible();
  await page.goto("/library");
  await button(page, "Playlist options: Ward list").click();
  await expect(page.getByRole("dialog")).toBeInViewport({ ratio: 1 });
  await page.getByRole("dialog").getByText("Remove playlist").click();
  // Ends at the question, without confirming it, so the playlist is not removed.
  await expect(page.getByRole("alertdialog")).toBeVisible();
});

for (const [width, height] of [
  [844, 390],
  [320, 568],
] as const)
  test(`after a conversation in large text the next one can start, on ${width} × ${height}`, async ({
    page,
    microphone,
  }) => {
    // The sentence comes after a second of silence, and is prepared before the page opens.
    await microphone.hears(silence(1000), sentence("Where does it hurt?"));
    await open(page, [width, height], { textScaleMultiplier: 2 });
    await button(page, "Hands-free").click();
    await button(page, "Start hands-free conversation").last().click();
    const said = page.getByTestId("bubble-driver");
    await expect(said).toContainText("¿Dónde le duele?", { timeout: 30_000 });
    await button(page, "Stop hands-free conversation").click();
    await expect(button(page, "Start hands-free conversation").last()).toBeInViewport({ ratio: 1 });
    // A tenth of the bubble may be cut off, whereas the start button must be entirely visible.
    await expect(said).toBeInViewport({ ratio: 0.9 });
  });
