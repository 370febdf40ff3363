import { type Control, expect, type Page, test } from "./fixtures";
import { signIn } from "./signIn";

test.use({ build: "phone" });

async function openOfflineLanguages(page: Page) {
  await page.getByRole("button", { name: "Settings", exact: true }).click();
  await page
    .getByRole("dialog", { name: "Settings" })
    .getByText("Settings", { exact: true })
    .click();
  await page.getByRole("button", { name: /Offline languages/ }).click();
}

const spanish = (page: Page) => page.getByRole("switch", { name: /^Spanish/ });

/** Labels whose recording was asked for, each time it was. */
const asked = async (control: Control) =>
  (await control.requests("GET")).flatMap(
    ({ path }) => /^\/api\/label\/(\d+)\/es-ES\/sound$/i.exec(path)?.[1] ?? [],
  );

test("a language is kept on the device, as much of it as the user wants", async ({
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
  expect((await asked(control)).slice(all.length)).toEqual(["107"]);
});
