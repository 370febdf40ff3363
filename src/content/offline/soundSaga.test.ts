// @vitest-environment jsdom
import { afterAll, afterEach, beforeEach, expect, it, vi } from "vitest";

vi.hoisted(() => {
  process.env.EXPO_PUBLIC_API_BASE_URL = "https://backend.test/";
});

import { loginSuccess } from "#/account/authSection";
import { createAppStore } from "#/core/createAppStore";
import { type ClinicPlaylist, setClinicPlaylists } from "#/library/playlistsSection";
import { files } from "#/platform/files";
import type { Language, PhraseTranslation } from "#/services/records";
import { signOut } from "#/state/signOut";
import { publishStore } from "#/state/storeHandle";
import { setTranslations } from "#/texts/translationsSection";
import { soundDirectory } from "../sounds/soundFiles";
import {
  addOfflineLanguage,
  DownloadStatus,
  removeOfflineLanguage,
  startSyncingOfflineLanguages,
  updateOfflinePlaylistOnly,
} from "../soundSections";
import { selectDownloadTargetChecksums } from "./selectDownloadTargets";
import { soundSaga } from "./soundSaga";

const language = (id: number, languageCode: string) => ({ id, languageCode }) as Language;
const spanish = language(1, "es-ES");
const arabic = language(2, "ar-SY");
const phrases = (languageCode: string, count: number) =>
  Array.from(
    { length: count },
    (_, id) =>
      ({
        id,
        variants: [{ type: "Neutral", soundChecksum: `${languageCode}${id}` }],
      }) as PhraseTranslation,
  );

/** The labels whose sound was asked for. */
let asked: string[] = [];
let statusOf: (label: string) => number | Promise<number> = () => 200;
let isOnline = true;
/** What the backend has of a language. */
let newest: PhraseTranslation[];
let askedForPhrases = 0;
let phrasesAnswered = async () => {};

beforeEach(async () => {
  asked = [];
  statusOf = () => 200;
  isOnline = true;
  askedForPhrases = 0;
  phrasesAnswered = async () => {};
  newest = phrases("ar-SY", 1);
  await files.remove(soundDirectory);
  vi.stubGlobal("fetch", async (address: string, init?: RequestInit) => {
    if (!isOnline) throw new TypeError("Failed to fetch");
    const { pathname } = new URL(address, "http://localhost");
    if (init?.method === "HEAD" || pathname.startsWith("/files")) return new Response("sound");
    if (pathname === "/api/phrase/app") {
      askedForPhrases += 1;
      await phrasesAnswered();
      return Response.json(newest);
    }
    const label = pathname.split("/").slice(3, 5).reverse().join("");
    asked.push(label);
    const status = await statusOf(label);
    return new Response(`https://backend.test/files/${label}`, { status });
  });
});
afterEach(() => void vi.useRealTimers());
afterAll(() => vi.unstubAllGlobals());

function setUp(count: number) {
  const { store, runSaga } = createAppStore();
  publishStore(store);
  runSaga(soundSaga);
  store.dispatch(loginSuccess());
  store.dispatch(updateOfflinePlaylistOnly({ onlyDownloadPlaylistSounds: false }));
  store.dispatch(setTranslations({ culture: "es-ES", translations: phrases("es-ES", count) }));
  const statuses = (culture = "es-ES") =>
    store.getState().sound.downloadedSounds.downloadsByCulture[culture];
  const idle = () =>
    vi.waitFor(() => expect(store.getState().ui.currentDownloadLanguage).toBeUndefined());
  return { store, statuses, idle };
}

it("downloads what is missing, and afterwards only what failed", async () => {
  const { store, statuses } = setUp(13);
  statusOf = (label) => ({ "es-ES3": 404, "es-ES12": 500 })[label] ?? 200;
  store.dispatch(addOfflineLanguage({ language: spanish }));
  await vi.waitFor(() => expect(statuses()).toBeDefined());
  expect(asked).toHaveLength(13);
  expect(statuses()).toMatchObject({
    "es-ES0": DownloadStatus.Succeeded,
    "es-ES3": DownloadStatus.NotFound,
    "es-ES12": DownloadStatus.Failed,
  });
  asked = [];
  statusOf = () => 200;
  store.dispatch(startSyncingOfflineLanguages());
  await vi.waitFor(() => expect(statuses()?.["es-ES12"]).toBe(DownloadStatus.Succeeded));
  expect(asked).toEqual(["es-ES12"]);
});

it("neither asks for recordings without a name nor waits for them", async () => {
  const { store, statuses } = setUp(1);
  const nameless = [null, ""].map((soundChecksum) => ({ type: "Neutral", soundChecksum }));
  const [named] = phrases("es-ES", 1);
  const translations = [{ id: 7, variants: nameless } as never, named!];
  store.dispatch(setTranslations({ culture: "es-ES", translations }));
  store.dispatch(addOfflineLanguage({ language: spanish }));
  await vi.waitFor(() => expect(statuses()).toEqual({ "es-ES0": DownloadStatus.Succeeded }));
  expect(asked).toEqual(["es-ES0"]);
  expect(selectDownloadTargetChecksums(store.getState(), "es-ES")).toEqual(["es-ES0"]);
});

it("asks again by itself, a while later, for what failed", async () => {
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"], shouldAdvanceTime: true });
  const { store, statuses } = setUp(1);
  statusOf = () => 500;
  store.dispatch(addOfflineLanguage({ language: spanish }));
  await vi.waitFor(() => expect(statuses()?.["es-ES0"]).toBe(DownloadStatus.Failed));
  statusOf = () => 200;
  await vi.advanceTimersByTimeAsync(30_000);
  await vi.waitFor(() => expect(statuses()?.["es-ES0"]).toBe(DownloadStatus.Succeeded));

  // What fails after that waits no longer than the first did.
  statusOf = () => 500;
  store.dispatch(addOfflineLanguage({ language: arabic }));
  await vi.waitFor(() => expect(statuses("ar-SY")).toEqual({ "ar-SY0": DownloadStatus.Failed }));
  statusOf = () => 200;
  await vi.advanceTimersByTimeAsync(30_000);
  await vi.waitFor(() => expect(statuses("ar-SY")).toEqual({ "ar-SY0": DownloadStatus.Succeeded }));
});

it("stops with a language that is removed, and goes on with the next", async () => {
  const { store, statuses } = setUp(30);
  let answer = (_status: number) => {};
  statusOf = (label) => (label === "es-ES5" ? new Promise((resolve) => (answer = resolve)) : 200);
  store.dispatch(addOfflineLanguage({ language: spanish }));
  store.dispatch(addOfflineLanguage({ language: arabic }));
  await vi.waitFor(() => expect(asked).toHaveLength(11));
  expect(store.getState().ui.currentDownloadLanguage).toEqual(spanish);
  store.dispatch(removeOfflineLanguage({ language: spanish }));
  await vi.waitFor(() => expect(statuses("ar-SY")).toEqual({ "ar-SY0": DownloadStatus.Succeeded }));
  answer(200);
  expect(statuses()).toBeUndefined();
});

it("keeps what a colleague has just put into the ward's list", async () => {
  const { store, statuses } = setUp(1);
  store.dispatch(updateOfflinePlaylistOnly({ onlyDownloadPlaylistSounds: true }));
  store.dispatch(setClinicPlaylists([{ id: 1, labels: [0, 1, 2] } as ClinicPlaylist], 7));
  const targets = () => selectDownloadTargetChecksums(store.getState(), "es-ES");
  expect(targets()).toEqual(["es-ES0", "phrase 1", "phrase 2"]);
  newest = phrases("es-ES", 2);
  store.dispatch(addOfflineLanguage({ language: spanish }));
  await vi.waitFor(() => expect(statuses()?.["es-ES1"]).toBe(DownloadStatus.Succeeded));
  // The last one has no translation.
  expect(targets()).toEqual(["es-ES0", "es-ES1", "phrase 2"]);
  expect(statuses()?.["phrase 2"]).toBe(DownloadStatus.NotFound);
});

it("takes nothing that one user's phrases were asked for into the next one's session", async () => {
  const { store } = setUp(1);
  const stored = () => store.getState().entities.translations;
  let answer = () => {};
  const answered = new Promise<void>((resolve) => (answer = resolve));
  phrasesAnswered = () => answered;
  store.dispatch(addOfflineLanguage({ language: arabic }));
  await vi.waitFor(() => expect(askedForPhrases).toBe(1));
  store.dispatch(signOut());
  store.dispatch(loginSuccess());
  const before = stored();
  answer();
  await new Promise((resolve) => setTimeout(resolve, 50));
  expect(stored()).toBe(before);
  expect(asked).toEqual([]);
});

it("waits for the network, and goes on by itself when it returns", async () => {
  const { store, statuses, idle } = setUp(25);
  statusOf = (label) => {
    if (label === "es-ES14") isOnline = false;
    return 200;
  };
  store.dispatch(addOfflineLanguage({ language: spanish }));
  await vi.waitFor(() => expect(statuses()).toBeDefined());
  await idle();
  expect(Object.values(statuses() ?? {})).not.toContain(DownloadStatus.Failed);
  expect(Object.keys(statuses() ?? {}).length).toBeLessThan(25);
  statusOf = () => 200;
  isOnline = true;
  window.dispatchEvent(new Event("online"));
  await vi.waitFor(() => expect(Object.keys(statuses() ?? {})).toHaveLength(25));
});
