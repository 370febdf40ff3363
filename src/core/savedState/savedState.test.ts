// @vitest-environment jsdom
import { afterEach, beforeEach, describe, expect, it, type Mock, vi } from "vitest";
import type { KeyValueStorage } from "#/platform/storage/types";
import { setOrganization, setUserInfo, setYourLibraryItems } from "#/organization/accountSection";
import type {
  Organization,
  PhraseTranslation,
  UserInfo,
  YourLibraryItem,
} from "#/services/records";
import type { NewSessionLogEntry } from "#/session_log/sessionLogEntries";
import { logEntry } from "#/session_log/sessionLoggingSection";
import { storeTexts } from "#/testing/storedTexts";
import { setTranslations } from "#/texts/translationsSection";
import { createAppStore } from "../createAppStore";
import { asGuess } from "#/state/guesses";
import {
  setActiveTargetLocale,
  setCurrentRouteParams,
  setPhraseClickCount,
  setSoundPlaySpeed,
  setTargetGender,
} from "#/state/settingsSection";
import { signOut } from "#/state/signOut";
import { keepSessionLog } from "../savedLog/keepSessionLog";
import { createPersistor } from "./persistor";
import { findSavedSections, PHRASES } from "./savedSections";
import { createStateSaver } from "./stateSaver";

/**
 * The keys are written out instead of being built with `recordKey`, so a change to `PERSIST_KEY`
 * or to the form of the keys fails here. Such a change would leave existing saved records unfound.
 */
const SETTINGS = "lumaro.state/settings";
const ACCOUNT = "lumaro.state/account";
const TRANSLATIONS = "lumaro.state/entities.translations";
const TEXTS = "lumaro.state/entities.appTexts";
/**
 * The user's id is part of the key, so a test finds log records here only if that user is signed
 * in, by an action or by the saved account. The day follows after the slash.
 */
const LOG = "lumaro.users/anna/sessionLogging/days/";

/**
 * Builds a new store on the given storage and lets it restore. Calling it twice with the same
 * device stands for a restart. The earlier store isn't shut down, so a test can go on dispatching
 * to it afterwards.
 */
async function start({ storage }: { storage: KeyValueStorage }) {
  const { store } = createAppStore();
  const report = vi.fn();
  const persistor = createPersistor(store, storage, report);
  keepSessionLog({ store, storage, report });
  await vi.advanceTimersByTimeAsync(50);
  return { store, persistor, report };
}

/**
 * Lets a second of fake time pass, in which changes that wait to be saved are expected to reach
 * the device. The async variant also lets promises run between timers.
 */
const settle = () => vi.advanceTimersByTimeAsync(1000);
/**
 * The ids count up from 0, so `phrases(2)` holds the ids 0 and 1. Tests give languages different
 * counts to see whose phrases they got back.
 */
const phrases = (count: number) =>
  Array.from({ length: count }, (_, id) => ({ id, variants: [] }) as unknown as PhraseTranslation);

// Must run before a store and its persistor are made, since their pauses have to be counted on the
// fake clock. `Date` follows that clock too, including the time in the key of the early actions.
beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

describe("saving", () => {
  it("writes several changes together, and only the section that changed", async () => {
    const device = storeTexts();
    const { store } = await start(device);
    store.dispatch(setSoundPlaySpeed(1.2));
    store.dispatch(setPhraseClickCount(7));
    // No time has passed since the two changes, so a write found here would mean that they aren't
    // collected.
    expect(device.written()).toEqual([]);
    await settle();
    expect(device.written()).toEqual([[SETTINGS]]);

    const { store: next } = await start(device);
    expect(next.getState().settings).toMatchObject({ soundPlaySpeed: 1.2, phraseClickCounter: 7 });
    await settle();
    // Still the one write from before the restart: what was just restored counts as saved and
    // isn't written back.
    expect(device.written()).toHaveLength(1);
  });

  it("writes only the phrases of changed languages, and empties removed ones", async () => {
    const device = storeTexts();
    const { store } = await start(device);
    store.dispatch(setTranslations({ culture: "en-US", translations: phrases(600) }));
    await settle();
    store.dispatch(setTranslations({ culture: "ar-SA", translations: phrases(3) }));
    await settle();
    // An inner list holds the keys of one write. The entry goes together with the section's
    // record, which names the entries; without that name `restoreState` would not look for the
    // entry. The 600 phrases of the first language aren't written a second time.
    expect(device.written()).toEqual([
      [`${TRANSLATIONS}/en-US`, TRANSLATIONS],
      [`${TRANSLATIONS}/ar-SA`, TRANSLATIONS],
    ]);
    const restarted = await start(device);
    expect(restarted.store.getState().entities.translations).toEqual({
      "en-US": phrases(600),
      "ar-SA": phrases(3),
    });

    store.dispatch(signOut());
    await settle();
    // The text is emptied while the key stays. The start below must then bring back no languages.
    expect(device.texts.get(`${TRANSLATIONS}/en-US`)).toBe("");
    expect((await start(device)).store.getState().entities.translations).toEqual({});
  });

  it("writes one day of the session log at a time", async () => {
    const device = storeTexts();
    const { store } = await start(device);
    store.dispatch(setUserInfo({ id: "anna" } as UserInfo));
    // Without a zone the time is read as local, so the entry belongs to the given local day
    // wherever the test runs. At UTC+13, for example, 10:00 on the 9th becomes 21:00 UTC on the
    // 8th, yet the record is expected under the 9th.
    const say = (day: string) =>
      logEntry({ createdAt: new Date(`${day}T10:00:00`).toISOString() } as NewSessionLogEntry);
    store.dispatch(say("2026-03-08"));
    await settle();
    // A copy, since `device.texts` goes on changing. It shows below which keys are new and that
    // the first day's text is the same.
    const before = new Map(device.texts);
    store.dispatch(say("2026-03-09"));
    await settle();
    expect([...device.texts.keys()].filter((key) => !before.has(key))).toEqual([
      `${LOG}2026-03-09`,
    ]);
    expect(device.texts.get(`${LOG}2026-03-08`)).toBe(before.get(`${LOG}2026-03-08`));
  });

  it("saves at once when the app goes out of sight", async () => {
    const device = storeTexts();
    const { store } = await start(device);
    store.dispatch(setSoundPlaySpeed(0.8));
    window.dispatchEvent(new Event("pagehide"));
    // Lets only waiting promise callbacks run and moves no timer. The write therefore has to start
    // in the event handler itself, as a page that is being hidden may get no further time.
    await Promise.resolve();
    expect(device.written()).toEqual([[SETTINGS]]);
  });

  it("saves the other sections if one can't be serialized", async () => {
    const device = storeTexts();
    const { store, report } = await start(device);
    const endless: Record<string, unknown> = {};
    // An object that contains itself makes `JSON.stringify` throw. It is sent as a bare action
    // because the typed action creator takes a gender.
    endless.self = endless;
    store.dispatch({ type: "settings/setTargetGender", payload: endless });
    store.dispatch(setTranslations({ culture: "en-US", translations: phrases(1) }));
    await settle();
    expect(device.texts.has(`${TRANSLATIONS}/en-US`)).toBe(true);
    // One report for the section that failed, although the other one was saved in the same second.
    expect(report).toHaveBeenCalledTimes(1);
    store.dispatch(setTargetGender("Neutral"));
    // Route parameters lie in the settings too, but may hold personal data such as this address.
    // The last expectation checks that they don't get into the saved text.
    store.dispatch(setCurrentRouteParams({ name: "Login", email: "anna@clinic.example" }));
    // Leaves ample time for another attempt after the failed one. By now the value that couldn't
    // be serialized has been replaced.
    await vi.advanceTimersByTimeAsync(20_000);
    expect(device.texts.get(SETTINGS)).toContain("Neutral");
    expect(device.texts.get(SETTINGS)).not.toContain("anna");
  });

  it("saves the other sections if one doesn't fit on the device", async () => {
    const device = storeTexts();
    const { store, report } = await start(device);
    // Keeps the working implementation, which the failing one calls for other sections and which
    // is put back later.
    const write = device.storage.setMany.getMockImplementation()!;
    device.storage.setMany.mockImplementation(async (entries) => {
      // Refuses any write that contains the section's record, and so the phrases that are written
      // along with it. The settings have to arrive in spite of that.
      if (TRANSLATIONS in entries) throw new Error("Full");
      await write(entries);
    });
    store.dispatch(setTranslations({ culture: "en-US", translations: phrases(1) }));
    store.dispatch(setSoundPlaySpeed(0.8));
    await settle();
    expect(device.texts.has(SETTINGS)).toBe(true);
    expect(report).toHaveBeenCalledTimes(1);

    // Nothing is dispatched after this, so the phrases can only arrive if the saver tries again by
    // itself.
    device.storage.setMany.mockImplementation(write);
    await vi.advanceTimersByTimeAsync(20_000);
    expect(device.texts.has(`${TRANSLATIONS}/en-US`)).toBe(true);
  });
});

it("writes only the fields that a tab has changed, so that tabs keep each other's settings", async () => {
  const { storage, texts } = storeTexts();
  const listeners: ((message: unknown) => void)[] = [];
  /** Tabs receive each other's messages. */
  const openTab = () => {
    const { store } = createAppStore();
    const sections = findSavedSections(store.getState());
    // The listener of this tab, set when the saver subscribes. `tell` passes it over, just as a
    // `BroadcastChannel` doesn't deliver a message to its sender.
    let own: (message: unknown) => void;
    // Uses the saver without a persistor, so nothing is restored and both tabs begin with the
    // initial state. What they share is the storage and the messages.
    const saver = createStateSaver(storage, sections, store.getState, vi.fn(), {
      tell: (message) => listeners.forEach((listener) => listener !== own && listener(message)),
      subscribe: (listener) => {
        own = listener;
        listeners.push(listener);
        return () => {};
      },
    });
    store.subscribe(saver.stateChanged);
    return { ...store, saver };
  };
  const [older, newer] = [openTab(), openTab()];
  newer.dispatch(setSoundPlaySpeed(1.4));
  await settle();
  const chosen = texts.get(SETTINGS);

  // The route isn't saved, so this change must leave the text exactly as the other tab wrote it.
  // Writing the whole section from this tab's state could put its own play speed over 1.4.
  older.dispatch(setCurrentRouteParams({ name: "Settings" }));
  await older.saver.flush();
  expect(texts.get(SETTINGS)).toBe(chosen);
  older.dispatch(setPhraseClickCount(7));
  await older.saver.flush();
  // Both tabs' choices are there: 1.4 from the newer one and 7 from the older one, which wrote
  // last.
  expect(JSON.parse(texts.get(SETTINGS)!).state).toMatchObject({
    soundPlaySpeed: 1.4,
    phraseClickCounter: 7,
  });

  // The same for the account, until another user signs in.
  const user = { id: "u1" } as UserInfo;
  const [ward, home] = [{ id: 1 }, { id: 2 }] as Organization[];
  // Both tabs sign in the same user, since changes of the account are only to be joined while the
  // user is the same.
  for (const tab of [older, newer]) tab.dispatch(setUserInfo(user));
  older.dispatch(setOrganization(ward!));
  await settle();
  newer.dispatch(setOrganization(home!));
  await settle();
  // A new object with the same content as this tab's earlier choice is no change. The saved
  // organization therefore stays the one with id 2, which the other tab chose later, while the
  // library items below are a real change and are added.
  older.dispatch(setOrganization({ ...ward! }));
  older.dispatch(setYourLibraryItems([{ id: 5 } as YourLibraryItem]));
  await settle();
  const account = () => JSON.parse(texts.get(ACCOUNT)!).state;
  expect(account()).toMatchObject({ organization: home, yourLibraryItems: [{ id: 5 }] });
  newer.dispatch(signOut());
  await settle();
  expect(account()).toMatchObject({ userInfo: null, organization: null, yourLibraryItems: [] });
  newer.dispatch(setUserInfo({ ...user, id: "u2" }));
  await settle();
  // This tab signed in "u1" and never the new user itself. Its items must not end up in the
  // account of "u2", so the saved list stays empty.
  older.dispatch(setYourLibraryItems([{ id: 6 } as YourLibraryItem]));
  await settle();
  expect(account()).toMatchObject({ userInfo: { id: "u2" }, yourLibraryItems: [] });
});

describe("restoring", () => {
  // A sound state at the current version, so no migration runs. Tests replace single records in it
  // and check that the others survive.
  const good = {
    [TRANSLATIONS]: { version: 29, entries: ["en-US", "ar-SA"] },
    [`${TRANSLATIONS}/en-US`]: phrases(2),
    [`${TRANSLATIONS}/ar-SA`]: phrases(3),
    [SETTINGS]: { version: 29, state: { soundPlaySpeed: 1.4 } },
  };

  // Each case leaves `restoreState` by another way: the text gives no record, version 30 is above
  // 29 and its state isn't looked at, and version 27 is below 29 and goes through `migrateState`,
  // whose error is caught.
  it.each([
    ["broken text", { [SETTINGS]: '{"version":29,"sta' }],
    ["a later version", { [SETTINGS]: { version: 30, state: { soundPlaySpeed: "fast" } } }],
    ["a failing migration step", { [SETTINGS]: { version: 27, state: {} } }],
  ])("loses only the section with %s", async (problem, bad) => {
    const { migrations } = await import("../formerVersions/migrations");
    const step = migrations[28]!;
    if (problem.includes("migration")) {
      // Changes the shared table of steps in place. `restoreState` uses the same module, so it
      // meets the failing step while bringing version 27 up to date.
      migrations[28] = () => {
        throw new Error("Unexpected form");
      };
    }
    const { store, report, persistor } = await start(storeTexts({ ...good, ...bad }));
    // Put back before the first expectation, so that a failing one can't leave the broken step to
    // later tests. The restoring is over by then.
    migrations[28] = step;
    expect(persistor.isRestored()).toBe(true);
    expect(report).toHaveBeenCalledTimes(1);
    // The initial speed, not the 1.4 of `good`, which shows that the bad record was left out
    // whole.
    expect(store.getState().settings.soundPlaySpeed).toBe(1);
    expect(store.getState().entities.translations["ar-SA"]).toHaveLength(3);
  });

  // The first text is no JSON, the second is a record and the third a number. `readEntry` accepts
  // only a list for phrases, so none of them gets through.
  it.each(["[{", "{}", "7"])("loses only the language whose phrases read %s", async (text) => {
    const device = storeTexts({ ...good, [`${TRANSLATIONS}/en-US`]: text });
    const { store } = await start(device);
    expect(Object.keys(store.getState().entities.translations)).toEqual(["ar-SA"]);
    expect(store.getState().settings.soundPlaySpeed).toBe(1.4);
  });

  it("drops only the invalid entries of a list of languages", async () => {
    const languages = "lumaro.state/entities.languages";
    // Only the last item has a language code and is kept. Its other fields are unusable and get
    // replacements: the name falls back to the code, the number becomes a record of capabilities
    // and the text an empty list.
    const junk = [null, 7, "sv", {}, [], { languageCode: "ar-SA", capabilities: 1, dialects: "x" }];
    const device = storeTexts({
      [languages]: { version: 29, entries: ["en-US"] },
      [`${languages}/en-US`]: junk,
    });
    const [arabic, ...others] = (await start(device)).store.getState().entities.languages["en-US"]!;
    expect(others).toEqual([]);
    expect(arabic).toMatchObject({
      languageCode: "ar-SA",
      name: "ar-SA",
      capabilities: { verifiedPhrases: false },
      dialects: [],
    });
  });

  describe("an unreadable record", () => {
    /** Reading all at once fails `failures` times, and reading "ar-SA" and the settings at every time. */
    async function startLocked(failures: number) {
      const device = storeTexts({
        ...good,
        [ACCOUNT]: { version: 29, state: { userInfo: { id: "anna" } } },
      });
      const locked = new Error("database is locked");
      // The queued failures are used up before the normal implementation answers again.
      for (let count = 0; count < failures; count++)
        device.storage.getStarting.mockRejectedValueOnce(locked);
      const read = device.storage.getItem.getMockImplementation()!;
      device.storage.getItem.mockImplementation(async (key) => {
        if (key === SETTINGS || key.endsWith("ar-SA")) throw locked;
        return read(key);
      });
      const started = await start(device);
      // Well beyond the first four pauses of `readSavedTexts`, 50 + 100 + 200 + 400 = 750 ms,
      // after which it turns to reading one by one.
      await vi.advanceTimersByTimeAsync(5000);
      return { ...started, device };
    }

    it("is read again, and doesn't affect other records", async () => {
      // After three failures a later try still reads everything at once, so the settings come
      // through although `getItem` fails for them. Nine last into the fifth try, where the pause
      // has reached 800 ms and records are read singly; the locked settings are then missing and
      // the speed is the initial 1. The Arabic phrases are lost to the store both times.
      for (const [failures, soundPlaySpeed] of [
        [3, 1.4],
        [9, 1],
      ] as const) {
        const { store } = await startLocked(failures);
        expect(Object.keys(store.getState().entities.translations)).toEqual(["en-US"]);
        expect(store.getState().settings.soundPlaySpeed).toBe(soundPlaySpeed);
      }
    });

    it("counts as missing, but phrases are kept for the next start until the user signs out", async () => {
      const { store, device } = await startLocked(9);
      store.dispatch(setSoundPlaySpeed(0.8));
      store.dispatch(setTranslations({ culture: "fr-FR", translations: phrases(1) }));
      await settle();
      // The texts are copied to a new device on which nothing is locked. The Arabic phrases can
      // only come back if saving the French ones kept their name in the list of entries.
      const next = await start(storeTexts(Object.fromEntries(device.texts)));
      expect(Object.keys(next.store.getState().entities.translations).sort()).toEqual([
        "ar-SA",
        "en-US",
        "fr-FR",
      ]);
      // The unreadable settings counted as missing, so the new choice was written over them.
      expect(next.store.getState().settings.soundPlaySpeed).toBe(0.8);

      // Back to the first store, which never managed to read the Arabic phrases. Signing out must
      // empty them all the same.
      store.dispatch(signOut());
      await settle();
      expect(device.texts.get(`${TRANSLATIONS}/ar-SA`)).toBe("");
    });
  });

  describe.each([
    ["fails", () => Promise.reject(new Error("No storage"))],
    ["doesn't answer", () => new Promise<never>(() => {})],
  ])("while the storage %s", (_, answer) => {
    const createdAt = new Date("2026-03-09T10:00:00").toISOString();
    const said = (sourceText: string) => ({ sourceText, createdAt }) as NewSessionLogEntry;
    // The settings here replace those of `good`. Their language and count of 3 differ from what
    // the tests dispatch, so that it shows which side wins.
    const saved = {
      ...good,
      [SETTINGS]: {
        version: 29,
        state: { soundPlaySpeed: 1.4, activeTargetLocale: "ar-SA", phraseClickCounter: 3 },
      },
      [ACCOUNT]: {
        version: 29,
        state: { userInfo: { id: "anna" }, yourLibraryItems: [{ id: 5 }] },
      },
      [`${LOG}2026-03-09`]: {
        id: "2026-03-09",
        createdAt,
        entries: [{ ...said("Sit down"), id: "a" }],
      },
    };
    // The same id as in the saved account, so this sign-in is no change of user and the saved data
    // stays.
    const anna = setUserInfo({ id: "anna" } as UserInfo);

    /** Opens the app without its saved state. `goOn` lets the storage answer. */
    async function openWithout() {
      const device = storeTexts(saved);
      let goOnReading = () => {};
      const answered = new Promise<void>((resolve) => (goOnReading = resolve));
      // Holds back a read until `goOn` is called; until then it fails or hangs, as `answer` says.
      const delay = <Args extends unknown[], T>(read: Mock<(...args: Args) => Promise<T>>) => {
        const real = read.getMockImplementation()!;
        read.mockImplementation(async (...args) => {
          // `answered` comes first, so once it is resolved it wins even against a promise that is
          // rejected at once. Calls that were left hanging go on then as well.
          await Promise.race([answered, answer()]);
          return real(...args);
        });
      };
      // `setManyBeforeEnd` isn't delayed, and through it the early actions can be stored while
      // reading is impossible.
      delay(device.storage.keys);
      delay(device.storage.getItem);
      delay(device.storage.getStarting);
      delay(device.storage.update);
      const { store, persistor } = await start(device);
      await vi.advanceTimersByTimeAsync(10_000);
      // The app counts as restored although no read has succeeded, so that the user isn't kept
      // waiting for the storage.
      expect(persistor.isRestored()).toBe(true);
      const goOn = async () => {
        goOnReading();
        // Longer than the longest pause of `readSavedTexts`, 15 seconds, so at least one more try
        // falls into this time.
        await vi.advanceTimersByTimeAsync(20_000);
      };
      const log = () =>
        Object.values(store.getState().sessionLogging.sessions).flatMap(({ entries }) =>
          entries.map(({ sourceText }) => sourceText),
        );
      return { device, store, goOn, log };
    }

    it("overwrites no saved state, and merges both when the storage answers", async () => {
      const { device, store, goOn, log } = await openWithout();
      const before = [...device.texts];
      // A guess gives way to what was saved, so the language ends up as "ar-SA". The count below
      // is the user's own doing and wins: 4 over the saved 3.
      store.dispatch(asGuess("activeTargetLocale", setActiveTargetLocale("es-ES")));
      store.dispatch(anna);
      store.dispatch(setPhraseClickCount(4));
      store.dispatch(logEntry(said("Stand up")));
      await settle();
      // Compares pairs of key and text: each former record must be unchanged, while new ones, such
      // as the early actions, may be added.
      expect([...device.texts]).toEqual(expect.arrayContaining(before));
      await goOn();
      const { settings, account, entities } = store.getState();
      expect(settings).toMatchObject({
        soundPlaySpeed: 1.4,
        activeTargetLocale: "ar-SA",
        phraseClickCounter: 4,
      });
      expect(account.yourLibraryItems).toEqual([{ id: 5 }]);
      expect(Object.keys(entities.translations)).toHaveLength(2);
      // The saved entry comes first, since the early actions are done again on top of the saved
      // log.
      expect(log()).toEqual(["Sit down", "Stand up"]);
      expect(device.texts.get(`${LOG}2026-03-09`)).toContain("Stand up");
      expect(device.texts.get(SETTINGS)).toContain('"phraseClickCounter":4');
    });

    it.each([
      ["a sign-out", () => signOut(), null],
      ["another user's sign-in", () => setUserInfo({ id: "bo" } as UserInfo), { id: "bo" }],
    ])("leaves nothing of the former user after %s", async (_what, end, userInfo) => {
      const { device, store, goOn } = await openWithout();
      store.dispatch(end());
      // Done after the change of user, while the saved state is still unread.
      store.dispatch(setTranslations({ culture: "fr-FR", translations: phrases(1) }));
      await goOn();
      // The saved item with id 5 belongs to the former user and must not come back when the late
      // answer is merged.
      expect(store.getState().account).toMatchObject({ userInfo, yourLibraryItems: [] });
      expect(JSON.parse(device.texts.get(ACCOUNT)!).state).toMatchObject({ userInfo });
    });

    it("applies the early actions at the next start if the storage never answers", async () => {
      const { device, store } = await openWithout();
      store.dispatch(anna);
      store.dispatch(logEntry(said("Stand up")));
      store.dispatch(signOut());
      // Leaving the page is the last chance to store the early actions, as the storage never
      // answers in this run.
      window.dispatchEvent(new Event("pagehide"));
      await settle();
      const left = storeTexts(Object.fromEntries(device.texts));
      // The clock has moved on since the first start, so this run's own key for early actions
      // differs and `read` takes the former one for what it is.
      const next = await start(left);
      await settle();
      expect(next.store.getState().account.userInfo).toBeNull();
      expect(JSON.parse(left.texts.get(ACCOUNT)!).state.userInfo).toBeNull();
      // The actions are repeated in their order: the entry is logged for the signed-in user before
      // the sign-out, and stays in that user's log.
      expect(left.texts.get(`${LOG}2026-03-09`)).toContain("Stand up");
      // Once they are applied and saved their records are removed, or each further start would do
      // them again.
      expect([...left.texts.keys()].filter((key) => key.includes("early"))).toEqual([]);
    });
  });

  // With phrases of version 28, `readAtOnce` also fetches all languages, since migrations need
  // them together. If the first answer is a failure, `readSavedTexts` drops it and asks the
  // storage itself after 50 ms.
  it.each([
    ["read ahead", good],
    [
      "read ahead, with phrases of an older form",
      { ...good, [TRANSLATIONS]: { version: 28, entries: ["en-US", "ar-SA"] } },
    ],
    ["that could not be read ahead", good],
  ])("restores all of a state %s", async (how, saved) => {
    const { storage } = storeTexts({
      ...saved,
      [`${TEXTS}/sv-SE`]: { yes: "Ja" },
      [TEXTS]: { version: 29, entries: ["sv-SE"] },
    });
    const { store } = createAppStore();
    const ahead = how.includes("could not")
      ? Promise.reject(new Error("Row too big"))
      : storage.getStarting("lumaro.state/", [`${PHRASES}/`]);
    createPersistor(store, storage, vi.fn(), undefined, ahead);
    await settle();
    const { settings, entities } = store.getState();
    expect(settings.soundPlaySpeed).toBe(1.4);
    expect(entities.appTexts["sv-SE"]).toEqual({ yes: "Ja" });
    expect(entities.translations).toEqual({ "en-US": phrases(2), "ar-SA": phrases(3) });
  });

  describe("phrases", () => {
    const saved = {
      ...good,
      [SETTINGS]: { version: 29, state: { userLocale: "en-US" } },
    };
    /** Starts the app up to the first screen, which `goOn` shows. */
    async function open() {
      const device = storeTexts(saved);
      const { store } = createAppStore();
      let showFirstScreen = () => {};
      const firstScreen = new Promise<void>((resolve) => (showFirstScreen = resolve));
      // The function given here returns a promise for the first screen, and the phrases aren't
      // read until it resolves.
      const persistor = createPersistor(store, device.storage, vi.fn(), () => firstScreen);
      const atOpening: unknown[] = [];
      // Notes at each notice whether the phrases are there and which languages the store holds, in
      // their order.
      persistor.subscribe(() => {
        const { translations } = store.getState().entities;
        atOpening.push([persistor.arePhrasesRestored(), Object.keys(translations)]);
      });
      await settle();
      const goOn = () => {
        showFirstScreen();
        return settle();
      };
      return { device, store, atOpening, goOn };
    }

    it("are read after the first screen, the user's language first, and replace no newer ones", async () => {
      const { device, store, atOpening, goOn } = await open();
      expect(atOpening).toEqual([[false, []]]);
      store.dispatch(setTranslations({ culture: "fr-FR", translations: phrases(7) }));
      await settle();
      const written = [[`${TRANSLATIONS}/fr-FR`, TRANSLATIONS]];
      expect(device.written()).toEqual(written);
      await goOn();
      // The French phrases were set before the others were read. Of the late ones "en-US" leads:
      // as `userLocale` it is found in the list that `restoreState` sorts by, while a name that
      // isn't found ranks at -1.
      expect(atOpening[1]).toEqual([true, ["fr-FR", "en-US"]]);
      expect(store.getState().entities.translations).toEqual({
        "en-US": phrases(2),
        "ar-SA": phrases(3),
        "fr-FR": phrases(7),
      });
      // Adding the late phrases to the store causes no write, since they came from the device.
      expect(device.written()).toEqual(written);
    });

    it("are deleted at a sign-out that comes before they are read", async () => {
      const { device, store, goOn } = await open();
      store.dispatch(signOut());
      store.dispatch(setTranslations({ culture: "fr-FR", translations: phrases(1) }));
      window.dispatchEvent(new Event("pagehide"));
      await settle();
      // Emptied without ever having been read. Otherwise the reading that follows the first screen
      // would bring back the former user's phrases.
      expect(device.texts.get(`${TRANSLATIONS}/ar-SA`)).toBe("");
      await goOn();
      expect(store.getState().entities.translations).toEqual({ "fr-FR": phrases(1) });
      expect((await start(device)).store.getState().entities.translations).toEqual({
        "fr-FR": phrases(1),
      });
    });

    it("don't delay the saving of other changes while they are being read", async () => {
      const { device, store } = await open();
      store.dispatch(setSoundPlaySpeed(0.8));
      await settle();
      // `goOn` isn't called in this test, so the phrases are still unread when the settings are
      // written.
      expect(device.written()).toEqual([[SETTINGS]]);
    });
  });

  it("replaces missing and invalid values by the initial ones, and marks fetches as ended", async () => {
    const { store } = await start(
      storeTexts({
        [SETTINGS]: {
          version: 29,
          state: {
            textScaleMultiplier: null,
            recentSearches: [null],
            onboarding: { pitchSlidesCompleted: true },
          },
        },
        "lumaro.state/entities.contentGroupsState": {
          version: 29,
          state: { isDataLoading: true, contentGroups: { "en-US": [] } },
        },
      }),
    );
    // A null and a list with an unusable item give way to initial values, while in a partly filled
    // record only the missing fields are added.
    const { settings, entities } = store.getState();
    expect(settings.textScaleMultiplier).toBe(1);
    expect(settings.recentSearches).toEqual([]);
    expect(settings.onboarding).toEqual({
      pitchSlidesCompleted: true,
      personalizationCompleted: false,
      functionalOnboardingCompleted: false,
    });
    // No fetch survives a restart, so a saved `true` would show one that never ends.
    expect(entities.contentGroupsState).toMatchObject({
      isDataLoading: false,
      packageMembershipById: {},
    });
  });

  it("migrates an old section and saves the result", async () => {
    const device = storeTexts({
      [SETTINGS]: { version: 27, state: { autoplayLiveTranslate: false, soundPlaySpeed: 0.9 } },
    });
    const { store } = await start(device);
    expect(store.getState().settings).toMatchObject({
      autoplayTakeTurns: false,
      autoplayHandsFree: false,
      soundPlaySpeed: 0.9,
    });
    // Nothing has been dispatched since the start, so the write checked below comes from the
    // migration alone.
    await settle();
    expect(JSON.parse(device.texts.get(SETTINGS)!)).toMatchObject({
      version: 29,
      state: { autoplayHandsFree: false },
    });
  });
});
