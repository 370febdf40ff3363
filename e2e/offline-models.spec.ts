/*
 * Follows offline models through download and repair on the phone build, while control sets flags,
 * prepares faulty answers and lists the requests that arrived. Both tests start at openModels,
 * which sets the feature flag before signing in and waits for the menu before it jumps to the
 * screen. The first test takes a single model from a cancelled download to its removal, the second
 * runs the batch with one refused file.
 */
import { button } from "./button";
import { type Control, expect, type Page, test } from "./fixtures";
import { openRoute } from "./openRoute";
import { signIn } from "./signIn";

test.use({ build: "phone" });

const ear = "Parakeet TDT 0.6B v3 LiteRT (INT8 encoder)";
const words = "SMaLL-100 INT8 LiteRT";
const folder =
  "/files/models/parakeet-tdt-v3-litert/8df1890be73d0d9e2ef1bdf0723063b88451940b/parakeet_tdt_nemo_";
const bigFile = `${folder}encoder_cached_int8_dynamic_litert.tflite`;
const otherFile = `${folder}featurizer_int8_dynamic_litert.tflite`;

async function openModels(page: Page, control: Control) {
  await control.flags({ feature_linguistic_pipeline_lab: true });
  await signIn(page, "bo@clinic.example");
  await page.getByTestId("side-menu-button").first().waitFor();
  await openRoute(page, "GlobalLabModels");
  await expect(page.getByRole("heading", { name: "Offline models" })).toBeVisible();
}

/** The first requested byte of each request for a file. */
const asked = async (control: Control, path: string) =>
  (await control.requests("GET", path)).map(({ headers }) => headers.range ?? "all");

test("a model is downloaded, cancelled, resumed, repaired and removed", async ({
  page,
  control,
}) => {
  await openModels(page, control);
  // Cancelling has to leave more than 1,000,000 bytes behind, because the offset of the resumed
  // request is compared with that number later.
  await button(page, `Download: ${ear}`).click();
  const bar = page.getByRole("progressbar", { name: ear });
  await expect
    .poll(async () => Number(await bar.getAttribute("aria-valuenow")))
    .toBeGreaterThan(1e6);
  await button(page, `Cancel download: ${ear}`).click();
  await expect(page.getByText("MiB · Download cancelled")).toBeVisible();
  expect(await asked(control, bigFile)).toEqual(["all"]);

  // Resumes after a restart, with a broken connection in between, and finds a damaged file.
  await page.reload();
  await page.getByTestId("side-menu-button").first().waitFor();
  // Both rules must be in place before the press. The big file breaks off after 1,000,000 bytes,
  // and the other file arrives as 60,000 times the letter x.
  await control.next({ path: bigFile, cutAfter: 1_000_000 });
  await control.next({ path: otherFile, body: "x".repeat(60_000) });
  await openRoute(page, "GlobalLabModels");
  await button(page, `Download: ${ear}`).click();
  await expect(page.getByText(/^Model files are incomplete or damaged/)).toBeVisible();
  const ranges = await asked(control, bigFile);
  expect(ranges).toEqual(["all", expect.any(String), expect.any(String)]);
  // "bytes=1500000-" becomes 1500000. A request without a range reads "all" and becomes NaN, which
  // fails the comparisons below.
  const starts = ranges.slice(1).map((range) => Number(/^bytes=(\d+)-$/.exec(range)?.[1]));
  expect(starts[0]).toBeGreaterThan(1e6);
  expect(starts[1]).toBeGreaterThan(starts[0]!);
  // If the second request starts at 1,500,000 and is cut after 1,000,000 bytes, the third can
  // start at 2,500,000 at the latest.
  expect(starts[1]).toBeLessThanOrEqual(starts[0]! + 1e6);

  await button(page, `Retry download: ${ear}`).click();
  await button(page, `Remove: ${ear}`).waitFor();
  // Still three, so the retry keeps the finished big file. The damaged one is fetched again from
  // its first byte, without a range.
  expect(await asked(control, bigFile)).toHaveLength(3);
  expect(await asked(control, otherFile)).toEqual(["all", "all"]);

  // An earlier press would count as the second half of a double press.
  await page.waitForTimeout(300);
  await button(page, `Remove: ${ear}`).click();
  await button(page, `Download: ${ear}`).waitFor();
});

test("all missing models are downloaded one after the other, and each failure is reported", async ({
  page,
  control,
}) => {
  await openModels(page, control);
  // The refusal is used up in the first batch, so the second batch can fetch the model.
  await control.next({ path: "/files/models/small100-int8-litert/*", status: 403 });
  await button(page, "Download missing models (3)").click();
  await expect(button(page, "Cancel batch download")).toBeVisible();
  // Writing 12 MB takes a busy machine longer than any other step of the journeys.
  await page.getByText("Models processed: 3/3").waitFor();
  await expect(page.getByText("1 model downloads failed. Retry the missing models.")).toBeVisible();
  await expect(page.getByText(/^Access to this model download was denied/)).toBeVisible();
  // Three were processed, but the refused one still counts as missing, which leaves 1.
  await button(page, "Download missing models (1)").click();
  await button(page, `Remove: ${words}`).waitFor();
  await expect(button(page, "Download missing models (0)")).toBeDisabled();
});
