// @vitest-environment jsdom
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { setActiveTargetLocale, setUserLocale } from "#/state/settingsSection";
import { signOut } from "#/state/signOut";
import { setShowLoadingOverlay } from "#/state/uiSection";
import { endStoredSession } from "#/services/authTokenHandler";
import { setAppTexts } from "./appTextsSection";
import { setContentGroups } from "./contentGroupsSection";
import { getConfiguredCountryCode } from "./countryCode";
import { setLanguages } from "./languagesSection";
import { changeTargetLanguage, changeUserLanguage } from "./localeSwitches";
import type { Language } from "#/services/records";
import { createContentStore, phrase } from "#/testing/contentStore";
import { holdRequests, settle } from "#/testing/heldRequests";
import { selectTranslations, setTranslations } from "./translationsSection";

let backend: ReturnType<typeof holdRequests>;
const world = vi.hoisted(() => ({
  alerts: 0,
}));
vi.mock("#/platform/dialog", () => ({ showDialog: () => (world.alerts += 1) }));

let content: ReturnType<typeof createContentStore>;
const outcomes: boolean[] = [];
const tell = (isInEffect: boolean) => outcomes.push(isInEffect);

beforeEach(() => {
  backend = holdRequests();
  world.alerts = 0;
  outcomes.length = 0;
  content = createContentStore({
    account: { publicPackages: [{ name: "md", isDefaultSelected: true }] },
  });
  content.store.dispatch(setUserLocale({ newCulture: "en-US" }));
});
afterEach(async () => {
  content.stop();
  // Lets running requests end before the next test.
  await settle();
});

const saveLanguage = (culture: string) => {
  content.store.dispatch(setAppTexts({ culture, appTexts: [{ name: "ok", text: "OK" }] }));
  const languages = [{ languageCode: culture } as Language];
  content.store.dispatch(setLanguages({ culture, languages }));
  content.store.dispatch(setTranslations({ culture, translations: [phrase(1)] }));
};

/** Responses with missing fields and unusable records. */
const filled = (path: string) => [
  null,
  {},
  path.includes("AppText")
    ? { name: "ok", text: "OK" }
    : path.includes("Language")
      ? { id: 4, languageCode: "de-DE" }
      : { id: 1 },
];

it("switches the app language to the culture that the backend announces", async () => {
  await changeUserLanguage("en-US", tell);
  expect(backend.requests).toEqual([]);

  backend.script = (path) => ({
    body: filled(path),
    headers: { "Content-Language": "de-DE" },
  });
  const switching = changeUserLanguage("de-CH", tell);
  expect(content.state().ui.showLoadingOverlay).toBe(true);
  await switching;
  const { settings, entities, ui } = content.state();
  expect(outcomes).toEqual([true, true]);
  expect([settings.userLocale, settings.userSelectedUserLocale, ui.showLoadingOverlay]).toEqual([
    "de-DE",
    "de-DE",
    false,
  ]);
  expect(
    [entities.appTexts, entities.languages, entities.translations].map(
      (section) => "de-DE" in section,
    ),
  ).toEqual([true, true, true]);
  expect(entities.languages["de-DE"]).toMatchObject([{ capabilities: {}, dialects: [] }]);
  expect(entities.translations["de-DE"]).toEqual([{ id: 1, variants: [] }]);

  // Without texts and languages the user couldn't switch back.
  backend.script = () => ({ body: [], headers: { "Content-Language": "fr-FR" } });
  await changeUserLanguage("fr-FR", tell);
  expect([outcomes.at(-1), content.state().settings.userLocale]).toEqual([false, "de-DE"]);
});

it("switches the app language at once if everything is saved, otherwise after the response", async () => {
  backend.script = () => "no connection";
  await changeUserLanguage("de-DE", tell);
  expect([outcomes, world.alerts, content.state().settings.userLocale]).toEqual([
    [false],
    1,
    "en-US",
  ]);
  expect(content.state().ui.showLoadingOverlay).toBe(false);

  saveLanguage("de-DE");
  const countryCode = getConfiguredCountryCode();
  content.store.dispatch(setContentGroups({ contentGroups: [], culture: "de-DE", countryCode }));
  await changeUserLanguage("de-DE", tell);
  expect([outcomes, world.alerts, content.state().settings.userLocale]).toEqual([
    [false, true],
    1,
    "de-DE",
  ]);
});

it("switches the patient's language even if its texts can't be loaded", async () => {
  backend.script = (path) =>
    path.includes("AppText")
      ? { status: 500 }
      : { body: [phrase(7)], headers: { "Content-Language": "fr-FR" } };
  await changeTargetLanguage("fr-CA", tell);
  expect(content.state().settings.activeTargetLocale).toBe("fr-CA");
  expect(selectTranslations(content.state())["fr-CA"]).toMatchObject([{ id: 7 }]);

  backend.script = () => "no connection";
  await changeTargetLanguage("sv-SE", tell);
  expect(content.state().settings.activeTargetLocale).toBe("fr-CA");
  saveLanguage("sv-SE");
  await changeTargetLanguage("sv-SE", tell);
  expect(content.state().settings.activeTargetLocale).toBe("sv-SE");
  expect([outcomes, world.alerts]).toEqual([[true, false, true], 1]);
});

it("fails after 10 seconds, but stores a late response for the next attempt", async () => {
  vi.useFakeTimers();
  const switching = changeTargetLanguage("sv-SE", tell);
  await backend.hold(2);
  await vi.advanceTimersByTimeAsync(10_000);
  vi.useRealTimers();
  await switching;
  expect([outcomes, world.alerts]).toEqual([[false], 1]);
  for (const part of ["cultureCode=sv-SE", "AppText/sv-SE"])
    await backend.answer(part, { body: [phrase(7)] });
  void changeTargetLanguage("sv-SE", tell);
  expect([outcomes, content.state().settings.activeTargetLocale]).toEqual([[false, true], "sv-SE"]);
});

it("applies the last of two quick switches, and shows one overlay", async () => {
  content.store.dispatch(setActiveTargetLocale("es-ES"));
  const switches = [changeTargetLanguage("de-DE", tell), changeTargetLanguage("sv-SE", tell)];
  for (const part of ["cultureCode=sv-SE", "AppText/sv-SE"])
    await backend.answer(part, { body: [] });
  expect(content.state().ui.showLoadingOverlay).toBe(true);
  for (const part of ["cultureCode=de-DE", "AppText/de-DE"])
    await backend.answer(part, { body: [] });
  await Promise.all(switches);
  await settle();
  expect(content.state().settings.activeTargetLocale).toBe("sv-SE");
  expect([outcomes, content.state().ui.showLoadingOverlay]).toEqual([[true, false], false]);
});

it("switches to saved languages at once, and renews their phrases afterwards", async () => {
  saveLanguage("sv-SE");
  const switching = changeTargetLanguage("sv-SE", tell);
  expect([outcomes, content.state().settings.activeTargetLocale]).toEqual([[true], "sv-SE"]);
  expect(content.state().ui.showLoadingOverlay).toBe(false);
  await backend.answer("cultureCode=sv-SE", {
    body: [phrase(7)],
    headers: { "Content-Language": "sv-SE" },
  });
  await backend.answer("AppText/sv-SE", "no connection");
  await switching;
  expect(selectTranslations(content.state())["sv-SE"]).toMatchObject([{ id: 7 }]);
});

it.each([
  ["saved", () => saveLanguage("sv-SE")],
  ["new", () => {}],
])(
  "brings the next user nothing that the former one's %s language was to get",
  async (_, begin) => {
    begin();
    const switching = changeTargetLanguage("sv-SE", tell);
    content.store.dispatch(signOut());
    await endStoredSession();
    for (const part of ["cultureCode=sv-SE", "AppText/sv-SE"])
      await backend.answer(part, { body: [phrase(7)] });
    await switching;
    expect(selectTranslations(content.state())).toEqual({});
  },
);

it("is cancelled when the user closes the overlay", async () => {
  content.store.dispatch(setActiveTargetLocale("es-ES"));
  const switching = changeTargetLanguage("de-DE", tell);
  content.store.dispatch(setShowLoadingOverlay(false));
  await switching;
  for (const part of ["cultureCode=de-DE", "AppText/de-DE"])
    await backend.answer(part, { body: [phrase(1)] });
  await settle();
  expect([outcomes, content.state().settings.activeTargetLocale]).toEqual([[false], "es-ES"]);
});
