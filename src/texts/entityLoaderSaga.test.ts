// @vitest-environment jsdom
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import {
  setActiveTargetLocale,
  setLiveTranslateSourceLanguageCode,
  setUserLocale,
  setUserSelectedUserLocale,
} from "#/state/settingsSection";
import { signOut } from "#/state/signOut";
import type { DialogOptions } from "#/platform/dialog/types";
import type { NetworkState } from "#/platform/network/types";
import { fetchAppTexts, setAppTexts } from "./appTextsSection";
import { fetchContentEntryPoint } from "./contentEntryPointsSection";
import { fetchContentGroups } from "./contentGroupsSection";
import { fetchLanguages, setLanguages } from "./languagesSection";
import { createContentStore, phrase } from "#/testing/contentStore";
import { language } from "#/testing/language";
import { holdRequests, settle } from "#/testing/heldRequests";
import { setPublicPackages } from "./neighbourRequests";
import { fetchTranslations, setTranslations } from "./translationsSection";

let backend: ReturnType<typeof holdRequests>;
/**
 * Hoisted because the `vi.mock` factories run before the rest of this module and couldn't reach an
 * ordinary constant. Tests change these fields to steer the mocked modules.
 */
const world = vi.hoisted(() => ({
  dialogs: [] as DialogOptions[],
  settings: Promise.resolve(),
  firstLanguage: "es-ES",
  network: new Set<(state: NetworkState) => void>(),
}));
vi.mock("#/services/remoteConfig", () => ({
  INITIAL_ONBOARDING_TARGET_LANGUAGE_REMOTE_CONFIG_KEY: "onboarding_initial_target_language_code",
  // Reads the field at the time of the call, so a test can put in a promise that it resolves
  // later.
  fetchAndActivateRemoteConfig: () => world.settings,
  getRemoteConfigValue: () => ({ asString: () => world.firstLanguage, getSource: () => "remote" }),
}));
vi.mock("#/platform/dialog", () => ({
  showDialog: (options: DialogOptions) => world.dialogs.push(options),
}));
vi.mock("#/platform/network", () => ({
  network: {
    current: () => ({ isInternetReachable: true }),
    // The known state says online and a refresh says offline, so code only learns that the network
    // is gone if it refreshes.
    refresh: async () => ({ isInternetReachable: false }),
    // Collects the listeners for `tellNetwork`, which plays the part of the device. The returned
    // function takes the listener out again.
    subscribe: (listener: (state: NetworkState) => void) => {
      world.network.add(listener);
      return () => world.network.delete(listener);
    },
  },
}));

let content: ReturnType<typeof createContentStore>;
// Of the fields in `world`, only the dialogs are reset. A first language or settings promise that
// a test replaces stays in place for the tests after it.
beforeEach(() => {
  backend = holdRequests();
  world.dialogs = [];
  content = createContentStore();
});
afterEach(() => content.stop());

/**
 * The two requests of a first start. Both may be repeated three times, and their flags let the
 * responses set the user's and the patient's language.
 */
const start = (culture: string) => {
  content.store.dispatch(fetchAppTexts({ culture, shouldSetUserLocale: true, retryCount: 3 }));
  content.store.dispatch(fetchLanguages({ culture, shouldSetTargetLanguage: true, retryCount: 3 }));
};
const tellNetwork = async (isInternetReachable: boolean) => {
  for (const listener of world.network) listener({ isInternetReachable } as NetworkState);
  await settle();
};

it("stores data under the announced culture, and starts with the patient language of the remote settings", async () => {
  let tellSettings = () => {};
  world.firstLanguage = "fr-FR";
  // Holds the remote settings back, so that the texts and the language list arrive before them.
  world.settings = new Promise((resolve) => (tellSettings = resolve));
  start("fr-CA");
  // The request is for "fr-CA" but the header announces "fr-FR", which is the key expected below
  // for the texts, the languages and the user's locale.
  await backend.answer("AppText/fr-CA", {
    body: [{ name: "ok", text: "D’accord" }],
    headers: { "Content-Language": "fr-FR" },
  });
  await backend.answer("Language/list/fr-CA", {
    body: [
      language("fr-FR"),
      language("es-ES", {
        hasGender: true,
        dialects: [
          {
            cultureCode: "es-ES",
            isDefault: true,
            hasTranscriptionSupport: true,
            hasMachineVoiceSupport: true,
          },
        ],
      }),
    ],
    headers: { "Content-Language": "fr-FR" },
  });
  // The value changes just before the settings arrive. Code that reads it too early would get
  // "fr-FR" and miss the "es-ES" that is expected below.
  world.firstLanguage = "es-ES";
  tellSettings();
  await settle();
  const { entities, settings } = content.state();
  expect(entities.appTexts["fr-FR"]?.["ok"]?.text).toBe("D’accord");
  expect(Object.keys(entities.languages)).toEqual(["fr-FR"]);
  expect(settings).toMatchObject({
    userLocale: "fr-FR",
    activeTargetLocale: "es-ES",
    targetGender: "Feminine",
    activeTargetLiveTranslateDialect: "es-ES",
    onboarding: { functionalOnboardingCompleted: true },
  });
});

it("doesn't change the language when texts are refreshed, or if the user has chosen another one", async () => {
  content.store.dispatch(setUserLocale({ newCulture: "de-DE" }));
  // Differs from "de-DE" on purpose: if the refresh counted as a change of language, this value
  // could be overwritten without the test noticing unless the two differ.
  content.store.dispatch(setLiveTranslateSourceLanguageCode("sv-SE"));
  start("de-DE");
  await backend.answer("AppText", { body: [], headers: { "Content-Language": "de-DE" } });
  expect(content.state().settings.liveTranslateSourceLanguageCode).toBe("sv-SE");

  start("de-DE");
  // The user switches to French while the request for German texts is still open, so its response
  // must not switch the language back.
  content.store.dispatch(setUserLocale({ newCulture: "fr-FR" }));
  content.store.dispatch(setUserSelectedUserLocale("fr-FR"));
  await backend.answer("AppText", { body: [], headers: { "Content-Language": "de-DE" } });
  expect(content.state().settings.userLocale).toBe("fr-FR");
});

it("shows one notice at a first start without a network, and repeats all requests when it returns or the notice is closed", async () => {
  backend.script = () => "no connection";
  start("de-DE");
  await vi.waitFor(() => expect(world.dialogs).toHaveLength(1));
  // One first try and three repeats make four requests.
  expect(backend.count("AppText/de-DE")).toBe(4);
  await vi.waitFor(() => expect(backend.count("Language/list/de-DE")).toBe(4));

  // Closing the notice starts a second round of four tries, which brings the count to eight.
  world.dialogs[0]!.buttons![0]!.onPress!();
  await vi.waitFor(() => expect(backend.count("AppText/de-DE")).toBe(8));

  backend.script = (path) => ({
    body: path.includes("Language") ? [language("de-DE")] : [],
    headers: { "Content-Language": "de-DE" },
  });
  // Reports offline before online, so that the loaders see the connection return and not just an
  // online state that they already knew.
  await tellNetwork(false);
  await tellNetwork(true);
  await settle();
  expect(content.state().entities.languages["de-DE"]).toHaveLength(1);
  expect(content.state().settings.userLocale).toBe("de-DE");
  // The second round failed as well, but didn't open another dialog.
  expect(world.dialogs).toHaveLength(1);
});

it("shows one notice for phrases that can't be loaded", async () => {
  backend.script = () => ({ status: 500 });
  content.store.dispatch(fetchTranslations({ locale: "es-ES", retryCount: 3 }));
  await vi.waitFor(() => expect(world.dialogs).toHaveLength(1));
  world.dialogs[0]!.buttons![0]!.onPress!();
  // Four tries before the notice and four after its button make eight. The second four fail too,
  // without a second notice.
  await vi.waitFor(() => expect(backend.count("phrase/app")).toBe(8));
  await settle();
  expect(world.dialogs).toHaveLength(1);
});

// Each row has a name, a part of the request's path, the action and the expected number of tries.
// If stored content already serves the user, a single try is enough. Otherwise the first try and
// three repeats make four.
it.each([
  [
    "phrases of a related language",
    "phrase/app",
    () => fetchTranslations({ locale: "en-GB", retryCount: 3 }),
    1,
  ],
  [
    "phrases of another language",
    "phrase/app",
    () => fetchTranslations({ locale: "de-DE", retryCount: 3 }),
    4,
  ],
  [
    "a language list, while the user's own is there",
    "Language",
    () => fetchLanguages({ culture: "sv-SE", shouldSetTargetLanguage: false, retryCount: 3 }),
    1,
  ],
  [
    "texts that may fail silently",
    "AppText",
    () =>
      fetchAppTexts({
        culture: "es-ES",
        shouldSetUserLocale: false,
        retryCount: 3,
        showErrorOnFailure: false,
      }),
    4,
  ],
])("fails with %s after the right number of tries", async (_, path, action, tries) => {
  content.store.dispatch(setUserLocale({ newCulture: "en-US" }));
  // Empty lists are enough here, because the loader's `isServed` checks ask whether an entry
  // exists and not whether it has content.
  content.store.dispatch(setLanguages({ culture: "en-US", languages: [] }));
  content.store.dispatch(setAppTexts({ culture: "en-US", appTexts: [] }));
  content.store.dispatch(setTranslations({ culture: "en-US", translations: [] }));
  // The status reports success, but the body isn't JSON, so reading it has to count as a failed
  // try.
  backend.script = () => ({ body: "<html>", status: 200 });
  content.store.dispatch(action());
  // Settles a fixed number of times instead of waiting for the expected count, so that a surplus
  // try would be counted too.
  for (let turn = 0; turn < 20; turn += 1) await settle();
  expect(backend.count(path)).toBe(tries);
  // Only the phrases of another language lead to a notice. Stored content covers the rows with one
  // try, and the texts are requested with `showErrorOnFailure: false`.
  expect(world.dialogs).toHaveLength(path === "phrase/app" && tries === 4 ? 1 : 0);
});

it("ignores late responses that are outdated or for a former user", async () => {
  const ask = () => content.store.dispatch(fetchTranslations({ locale: "es-ES", retryCount: 0 }));
  ask();
  ask();
  // Takes the older request out of the held ones, so that the next `answer` goes to the newer one.
  const [late] = (await backend.hold(1)).splice(0, 1);
  await backend.answer("phrase/app", { body: [phrase(2)] });
  // The older response arrives last. If the order of arrival decided, phrase 1 would replace
  // phrase 2.
  await late!.answer({ body: [phrase(1)] });
  expect(content.state().entities.translations["es-ES"]?.map(({ id }) => id)).toEqual([2]);

  ask();
  // Signs out while the third request is open, so its phrase belongs to a user who is gone and
  // must not be stored.
  content.store.dispatch(signOut());
  await backend.answer("phrase/app", { body: [phrase(3)] });
  expect(content.state().entities.translations).toEqual({});
});

it("continues to fetch the next user's phrases when a response for the former user arrives", async () => {
  const ask = () => content.store.dispatch(fetchTranslations({ locale: "es-ES" }));
  ask();
  const [former] = await backend.hold(1);
  content.store.dispatch(signOut());
  ask();
  // The second held request is the next user's. It fails, and the fetch is left waiting for the
  // network when the former user's response comes in.
  await (await backend.hold(2))[1]!.answer({ status: 503 });
  await former!.answer({ body: [phrase(1)] });
  await tellNetwork(false);
  await tellNetwork(true);
  // The former user's request, the next user's failed one and its repeat make three. If the late
  // response had ended the wait, the count would stay at two.
  expect(backend.count("phrase/app")).toBe(3);
});

it.each([
  ["patient's", setActiveTargetLocale("fr-CA")],
  ["user's own", setUserLocale({ newCulture: "fr-CA" })],
])("stores phrases that come under another culture for the %s language too", async (_, choice) => {
  // Makes "fr-CA" the patient's or the user's language. "de-CH" is neither, so its phrases are
  // expected only under the announced "de-DE".
  content.store.dispatch(choice);
  for (const locale of ["fr-CA", "de-CH"]) content.store.dispatch(fetchTranslations({ locale }));
  await backend.answer("fr-CA", {
    body: [phrase(1)],
    headers: { "Content-Language": "fr-FR" },
  });
  await backend.answer("de-CH", {
    body: [phrase(1)],
    headers: { "Content-Language": "de-DE" },
  });
  expect(Object.keys(content.state().entities.translations).sort()).toEqual([
    "de-DE",
    "fr-CA",
    "fr-FR",
  ]);
});

it("sends the active packages, and merges the groups of an entry point", async () => {
  content.store.dispatch(
    setPublicPackages([
      { name: "md-free", isDefaultSelected: true },
      { name: "kids", isDefaultSelected: false },
    ]),
  );
  content.store.dispatch(fetchContentGroups({ locale: "en-US" }));
  content.store.dispatch(fetchContentEntryPoint({ entryPointKey: "Discover" }));
  content.store.dispatch(fetchContentEntryPoint({ entryPointKey: "tutorial_playlists" }));
  await backend.hold(3);
  // Nobody has selected packages, so those marked as default apply: "md-free" becomes its
  // replacement "md", and "kids" isn't marked.
  expect(backend.waiting.every(({ path }) => path.includes("packages=md"))).toBe(true);
  // Id 7 comes twice and the middle entry has no ids, so the merged list is 5, 7, 9.
  await backend.answer("key=Discover", {
    body: [{ contentGroupIds: [5, 7] }, {}, { contentGroupIds: [7, 9] }],
  });
  await backend.answer("key=tutorial", { status: 204 });
  const { entryPoints } = content.state().entities.contentEntryPointsState;
  expect(entryPoints.Discover).toEqual({ contentGroupIds: [5, 7, 9] });
  // An answer without a body leaves the entry point without an entry, rather than with an empty
  // list.
  expect(entryPoints.tutorial_playlists).toBeUndefined();
  // The request for the content groups is still unanswered, so they count as loading.
  expect(content.state().entities.contentGroupsState.isDataLoading).toBe(true);
});

it("keeps the saved phrases and groups if a response is empty", async () => {
  const group = { id: 1, type: "Area", displayName: "Pain", sections: [], packages: ["md"] };
  content.store.dispatch(setUserLocale({ newCulture: "en-US" }));
  // Runs one round, in which both fetches are sent and answered, and gives the state after it. The
  // second round is empty, so whatever remains was saved by the first.
  const fetchBoth = async (phrases: unknown[], groups: unknown[]) => {
    content.store.dispatch(fetchTranslations({ locale: "en-US" }));
    content.store.dispatch(fetchContentGroups({ locale: "en-US" }));
    await backend.answer("phrase/app", { body: phrases });
    await backend.answer("contentgroup/app", { body: groups });
    return content.state().entities;
  };
  await fetchBoth([phrase(1)], [group]);
  const { translations, contentGroupsState } = await fetchBoth([], []);
  expect(translations["en-US"]).toMatchObject([{ id: 1 }]);
  expect(Object.values(contentGroupsState.contentGroups)).toMatchObject([[{ id: 1 }]]);
  expect(contentGroupsState.packageMembershipById).toEqual({ 1: ["md"] });
  // An empty response keeps the old groups but must still end the loading state.
  expect(contentGroupsState.isDataLoading).toBe(false);
});
