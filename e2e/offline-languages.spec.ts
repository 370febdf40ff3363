/*
 * Checks in the phone build that a language's recordings are downloaded to the device and play
 * from there. The tests flip the switches in the settings, wait for the status in the accessible
 * name of the language, and compare it with the sound requests that the server received. The
 * second test then cuts the network and listens for a recording.
 */
import { type Control, expect, type Page, test } from "./fixtures";
import { listen } from "./heardSounds";
import { openRoute } from "./openRoute";
import { openSettings } from "./openSettings";
import { signIn } from "./signIn";

test.use({ build: "phone" });

async function openOfflineLanguages(page: Page) {
  await openSettings(page);
  await page.getByRole("button", { name: /Offline languages/ }).click();
}

/**
 * Only the start of the name is matched, because the download status is appended to it, as in
 * "Spanish, Downloaded (1 failed)".
 */
const spanish = (page: Page) => page.getByRole("switch", { name: /^Spanish/ });

/** The phrases whose recordings were requested, once for each request. */
const asked = async (control: Control) =>
  (await control.requests("GET")).flatMap(
    ({ path }) => /^\/api\/label\/(\d+)\/es-ES\/sound$/i.exec(path)?.[1] ?? [],
  );

test("a language is kept on the device, all of it or only the playlists", async ({
  page,
  control,
}) => {
  await signIn(page, "bo@clinic.example");
  await openOfflineLanguages(page);
  await spanish(page).click();
  await expect(spanish(page)).toHaveAccessibleName("Spanish, Downloaded");
  const chosen = await asked(control);
  expect(chosen).toContain("301");
  expect(chosen).not.toContain("107");

  // The failure is set up before the switch widens the download to all phrases, as phrase 107 is
  // first requested then.
  await control.next({ path: "/api/label/107/es-ES/sound", status: 500 });
  await page.getByRole("switch", { name: "Only download my library and playlists" }).click();
  await expect(spanish(page)).toHaveAccessibleName("Spanish, Downloaded (1 failed)");
  const all = await asked(control);
  expect(all.length).toBeGreaterThan(30);
  expect(new Set(all)).toContain("107");

  await spanish(page).click();
  await expect(spanish(page)).toHaveAccessibleName("Spanish");
  await spanish(page).click();
  await expect(spanish(page)).toHaveAccessibleName("Spanish, Downloaded");
  // Slicing off the earlier requests leaves those made since the language was switched off and on
  // again. Only the failed recording is fetched once more, so the others were kept.
  expect((await asked(control)).slice(all.length)).toEqual(["107"]);
});

const openNightShift = (page: Page) => {
  const screen = { screen: "ContentGroupPlaylist", params: { contentGroupId: 16 } };
  const tab = { screen: "TabHome", params: { ...screen, initial: false, pop: true } };
  return openRoute(page, "GlobalTabs", tab);
};

test("the recordings on the device play without the server", async ({ page, context, control }) => {
  const heard = await listen(page, control, ["es109n"]);
  await signIn(page, "bo@clinic.example");
  await openOfflineLanguages(page);
  // The restriction is lifted before Spanish is switched on, so the first download already covers
  // all phrases.
  await page.getByRole("switch", { name: "Only download my library and playlists" }).click();
  await spanish(page).click();
  await expect(spanish(page)).toHaveAccessibleName("Spanish, Downloaded");

  // In the browser a screen's code loads when it is first opened. Phones have all of it.
  await openNightShift(page);
  const chair = page.getByRole("menuitem", { name: "Please sit on this chair.", exact: true });
  await expect(chair).toBeVisible();
  // The count is taken after the screen has opened and before the network goes, so a sound request
  // caused by the press would change it.
  const before = (await asked(control)).length;
  await context.setOffline(true);
  await chair.click();
  await expect.poll(heard).toEqual(["es109n"]);
  await expect(page.getByRole("alertdialog")).toHaveCount(0);
  expect(await asked(control)).toHaveLength(before);
});
