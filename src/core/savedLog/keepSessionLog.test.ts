// @vitest-environment jsdom
import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { setUserInfo } from "#/organization/accountSection";
import type { UserInfo } from "#/services/records";
import type { NewSessionLogEntry } from "#/session_log/sessionLogEntries";
import {
  clearEntries,
  deleteStoredSession,
  logEntry,
  markLogCopied,
  saveCurrentSession,
  selectSessionLogEntriesForActiveSessions,
  selectSessionLoggingStoredSessions,
  setClearOnSignOutEnabled,
  setSessionLoggingEnabled,
} from "#/session_log/sessionLoggingSection";
import { accountDeleted, signOut } from "#/state/signOut";
import { storeTexts } from "#/testing/storedTexts";
import { createAppStore } from "../createAppStore";
import { keepSessionLog } from "./keepSessionLog";

// The time has no zone, so it is ten in the morning wherever the tests run, and new entries fall
// on 2026-03-09. Time stands still until a test advances it, which keeps the 15 s retries under
// its control.
beforeEach(() => void vi.useFakeTimers({ now: new Date("2026-03-09T10:00:00") }));
afterEach(() => void vi.useRealTimers());

/**
 * Long enough for the queued reads and writes and the zero waits between slices of records, but
 * far below the 15 s after which refused changes are tried again. A test that needs the retry must
 * advance the clock itself.
 */
const settle = () => vi.advanceTimersByTimeAsync(100);

/**
 * Stands for one device with several tabs: the stored texts and the list of listeners are shared,
 * while each tab gets a store of its own. A second call gives a separate device, which only has
 * what is passed as `saved`. There is one `window` for all tabs, so an event dispatched on it
 * isn't limited to one of them.
 */
function openBrowser(saved?: Record<string, unknown>, isSplit?: Promise<unknown>) {
  const device = storeTexts(saved);
  const listeners: ((message: unknown) => void)[] = [];

  function openTab(untilFirstScreen?: () => Promise<void>) {
    const { store } = createAppStore();
    // Read before `keepSessionLog` subscribes, so it equals the place that this tab's listener is
    // about to take. This holds as long as each tab subscribes once, and at once.
    const tab = listeners.length;
    const report = vi.fn();
    keepSessionLog({
      store,
      storage: device.storage,
      report,
      isSplit,
      untilFirstScreen,
      tabs: {
        // A tab never hears its own message, so its view must come from what it has saved itself,
        // and that of the others from reading the device again.
        tell: (message) =>
          listeners.forEach((listener, other) => other !== tab && listener(message)),
        subscribe: (listener) => {
          listeners.push(listener);
          return () => {};
        },
      },
    });
    const { dispatch, getState } = store;
    const idsOf = (text?: string) =>
      selectSessionLogEntriesForActiveSessions(getState())
        .filter(({ sourceText }) => text === undefined || sourceText === text)
        .map(({ id }) => id);
    return {
      report,
      // Dispatches all actions before anything is awaited, so the later ones are already listed
      // when the first one reaches the device. Tests use this to sign out while a sentence is
      // still unsaved.
      do: async (...actions: Parameters<typeof dispatch>[0][]) => {
        for (const action of actions) dispatch(action);
        await settle();
      },
      signIn: async (id: string) => {
        dispatch(setUserInfo({ id } as UserInfo));
        await settle();
      },
      said: () =>
        selectSessionLogEntriesForActiveSessions(getState()).map(({ sourceText }) => sourceText),
      idsOf,
      log: () => getState().sessionLogging,
      saveLog: async (text?: string) => {
        // Takes the ids from what this tab shows now, so a tab that is behind saves what it still
        // sees. With a text, only the entries with exactly that text are saved.
        dispatch(saveCurrentSession({ entryIds: idsOf(text) }));
        await settle();
      },
      saved: () => selectSessionLoggingStoredSessions(getState()),
    };
  }
  return { device, openTab };
}

const say = (sourceText: string, change: Partial<NewSessionLogEntry> = {}) =>
  logEntry({ sourceText, ...change } as NewSessionLogEntry);

it("shows the changes of one tab in the user's other tabs, and overwrites none", async () => {
  const { openTab } = openBrowser();
  const [one, other, stranger] = [openTab(), openTab(), openTab()];
  await Promise.all([one.signIn("anna"), other.signIn("anna"), stranger.signIn("bo")]);
  // Both tabs write to the same day at the same time. Each change is applied to the records that
  // its own update finds on the device, not to the tab's copy, so the second write keeps the first
  // sentence.
  await Promise.all([one.do(say("Sit down")), other.do(say("Does it hurt?"))]);
  expect(one.said().sort()).toEqual(["Does it hurt?", "Sit down"]);
  expect(other.said().sort()).toEqual(one.said().sort());
  expect(stranger.said()).toEqual([]);

  await other.saveLog();
  expect(one.saved()).toHaveLength(1);
  expect(one.saved()).toEqual(other.saved());
  await one.do(deleteStoredSession(one.saved()[0]!.id), say("Breathe in"));
  expect([other.saved(), other.said()]).toEqual([[], ["Breathe in"]]);
  await other.do(clearEntries({ entryIds: other.idsOf() }));
  await one.do(setSessionLoggingEnabled(false));
  // The other tab has learnt of the new setting from the message about the `settings` record, so
  // this sentence is logged nowhere.
  await other.do(say("Breathe out"));
  expect([one.said(), other.said()]).toEqual([[], []]);
});

it("keeps over a restart when the log was last copied and cleared, and tells other tabs", async () => {
  const { openTab } = openBrowser();
  const [one, other] = [openTab(), openTab()];
  await Promise.all([one.signIn("anna"), other.signIn("anna")]);
  await one.do(say("Sit down"), say("Stand up"));
  await one.do(markLogCopied({ mode: "hcpOnly", sessionId: "2026-03-09" }));
  await one.do(clearEntries({ entryIds: one.idsOf("Sit down"), reason: "manual" }));
  // This tab changes the day's record, not the copy mark. The note is read from the device along
  // with every change, or this write could set it back to an older state.
  await other.do(say("Breathe in"));
  const next = openTab();
  await next.signIn("anna");
  for (const tab of [one, other, next])
    expect(tab.log()).toMatchObject({
      activeSessionId: "2026-03-09",
      lastCopiedMode: "hcpOnly",
      lastClearedReason: "manual",
      lastClearedAt: one.log().lastClearedAt,
    });
});

it("keeps each user's log, and never shows it to another user of the same tab", async () => {
  const { openTab } = openBrowser();
  const [one, other] = [openTab(), openTab()];
  await one.signIn("anna");
  await one.do(say("Sit down"));
  await one.saveLog();
  // The user leaves before the sentence is saved. The change carries its owner's id, so it still
  // ends up in the folder of "anna", whoever signs in next.
  await one.do(say("Stand up"), signOut());
  expect([one.said(), one.saved()]).toEqual([[], []]);
  for (const id of ["bo", "cleo", "dan", "eva", "finn", "gry"]) {
    // "bo" and "cleo" sort before "d" and use the other tab. The remaining four, from "dan" on,
    // use the tab in which "anna" has just signed out.
    const tab = id < "d" ? other : one;
    await tab.signIn(id);
    expect([tab.said(), tab.saved()]).toEqual([[], []]);
    await tab.do(say(`of ${id}`), signOut("verifyLoginError"));
  }
  for (const tab of [one, other, openTab()]) {
    await tab.signIn("anna");
    expect([tab.said(), tab.saved().length]).toEqual([["Stand up"], 1]);
    await tab.do(signOut());
  }
  // "gry" had signed in only in the first tab, so this sentence can only come from the device.
  await other.signIn("gry");
  expect(other.said()).toEqual(["of gry"]);
});

it("shows a sentence once in other tabs if its own closes right after writing it", async () => {
  const { device, openTab } = openBrowser();
  const [closing, other] = [openTab(), openTab()];
  await Promise.all([closing.signIn("anna"), other.signIn("anna")]);
  const update = device.storage.update.getMockImplementation()!;
  // Affects one update only: the write succeeds, then the page is hidden before the saver hears of
  // it. The change is thus on the device and also still listed as unsaved, and must not be made
  // twice.
  device.storage.update.mockImplementationOnce(async (prefixes, decide) => {
    await update(prefixes, decide);
    window.dispatchEvent(new Event("pagehide"));
    // Never settles, as in a page that is gone: `onSaved` isn't called, so the other tab learns of
    // the sentence only from the message sent on hiding.
    return new Promise(() => {});
  });
  await closing.do(say("Sit down"));
  expect(other.said()).toEqual(["Sit down"]);
  await other.saveLog();
  const next = openTab();
  await next.signIn("anna");
  // Were the change made again from the journal, the sentence would be back among the active
  // entries after it was saved.
  for (const tab of [other, next]) expect([tab.said(), tab.saved().length]).toEqual([[], 1]);
});

it("deletes the log at a sign-out or with the account, even if it hasn't been read yet", async () => {
  const { device, openTab } = openBrowser();
  const [one, other] = [openTab(), openTab()];
  const isThere = (id: string) => [...device.texts.keys()].some((key) => key.includes(`/${id}/`));
  await one.signIn("bo");
  await one.do(say("Stays"), signOut());
  for (const end of [signOut(), accountDeleted()]) {
    await one.signIn("anna");
    await one.do(say("Sit down"), setClearOnSignOutEnabled(true));
    await one.saveLog();
    expect(isThere("anna")).toBe(true);
    // Not awaited, so the sign-out below is dispatched before the log has been read. A sign-out
    // concerns the name "", with which all names begin. The whole folder is therefore read in the
    // update, where the setting to clear it is found.
    void other.signIn("anna");
    await other.do(end);
    expect(isThere("anna")).toBe(false);
    await one.do(signOut());
  }
  expect(isThere("bo")).toBe(true);
});

it("deletes the log at a sign-out in a tab that hasn't read it, while another tab writes", async () => {
  const { device, openTab } = openBrowser();
  // The first screen of this tab never comes, so it never reads the log, and it ignores messages
  // about changed records.
  const [one, starting] = [openTab(), openTab(() => new Promise(() => {}))];
  await one.signIn("anna");
  // The two sentences of this test lie on different days and so in different records. The sign-out
  // has to remove both, though its tab has seen neither.
  await one.do(
    setClearOnSignOutEnabled(true),
    say("Yesterday", { createdAt: "2026-03-08T10:00:00" }),
  );
  await starting.signIn("anna");
  await one.do(say("Sit down"));
  await starting.do(signOut("verifyLoginError"));
  expect([...device.texts.keys()].filter((key) => key.includes("/anna/"))).toEqual([]);
});

it("deletes an unreadable log at a sign-out", async () => {
  const { device, openTab } = openBrowser();
  const former = openTab();
  await former.signIn("anna");
  await former.do(say("Sit down"), setClearOnSignOutEnabled(true));
  const { storage, texts } = device;
  const read = storage.getStarting.getMockImplementation()!;
  storage.getStarting.mockImplementation(async (prefix: string, without?: string[]) => {
    // Only reads by prefix fail. The sign-out reads within `storage.update`, which still works, so
    // the log can be deleted without having been shown.
    if (prefix.includes("/anna/")) throw new Error("Unreadable");
    return read(prefix, without);
  });
  const tab = openTab();
  await tab.signIn("anna");
  expect(tab.report).toHaveBeenCalled();
  await tab.do(signOut());
  expect([...texts.values()].join()).not.toContain("Sit down");
});

it("takes over the log of an earlier version, also what a tab of that version writes later", async () => {
  const LOG = "lumaro.state/sessionLogging";
  // The id is the text itself, so the same sentence has the same id in both logs that are taken
  // over, and must appear once.
  const entry = (sourceText: string, createdAt: string) => ({
    id: sourceText,
    sourceText,
    createdAt,
  });
  const day = (...entries: unknown[]) => ({
    id: "2026-03-08",
    createdAt: "2026-03-08T10:00:00Z",
    entries,
  });
  const [sat, late] = [
    entry("Sit down", "2026-03-08T10:00:00Z"),
    entry("Late", "2026-03-08T11:00:00Z"),
  ];
  const log = (...entries: unknown[]) => ({
    version: 29,
    state: {
      sessions: { "2026-03-08": day(...entries), damaged: null },
      archivedSessions: { s: { ...day(sat), id: "s" }, damaged: null },
      userSettings: { enabled: false, clearOnSignOut: false, displayMode: "myLanguage" },
    },
  });
  const { device, openTab } = openBrowser({ [LOG]: log(sat, null) });
  const tab = openTab();
  await tab.signIn("anna");
  // The old settings are taken over too. They have logging switched off, so this sentence isn't
  // kept.
  await tab.do(say("Kept off"));
  expect([tab.said(), tab.saved().length]).toEqual([["Sit down"], 1]);
  expect(device.texts.has(LOG)).toBe(false);
  await tab.do(signOut());
  // The old log names no owner. It went to the first user who signed in, and the next one must not
  // see it.
  await tab.signIn("bo");
  expect([tab.said(), tab.saved().length]).toEqual([[], 0]);

  device.texts.set(LOG, JSON.stringify(log(sat, late)));
  // A tab looks for an old log once, before its first work on the logs, so it takes a new tab to
  // find the one written just now.
  const next = openTab();
  await next.signIn("anna");
  expect([next.said(), next.saved().length]).toEqual([["Sit down", "Late"], 1]);
});

it("takes over the log of an earlier version when the saved state is late", async () => {
  let setSplit = () => {};
  const { device, openTab } = openBrowser({}, new Promise<void>((resolve) => (setSplit = resolve)));
  const tab = openTab();
  await tab.signIn("anna");
  // All work on the logs waits for `isSplit`, so until then this sentence is only in the store.
  await tab.do(say("Stand up"));
  const entry = { id: "a", sourceText: "Sit down", createdAt: "2026-03-08T10:00:00Z" };
  const day = { id: "2026-03-08", createdAt: entry.createdAt, entries: [entry] };
  const state = { sessions: { "2026-03-08": day } };
  device.texts.set("lumaro.state/sessionLogging", JSON.stringify({ version: 29, state }));
  setSplit();
  await settle();
  expect(tab.said().sort()).toEqual(["Sit down", "Stand up"]);
});

describe("on a full device", () => {
  /** From now on the device only accepts deletions. */
  function fill({ storage, texts }: ReturnType<typeof storeTexts>) {
    const update = storage.update.getMockImplementation()!;
    storage.update.mockImplementation((prefixes, decide) =>
      update(prefixes, (found) => {
        const changes = decide(found);
        // Thrown while the changes are being decided, so the update fails as a whole and writes
        // nothing. Removals are null and pass.
        if (Object.values(changes).some((text) => text !== null)) throw new Error("Full");
        return changes;
      }),
    );
    return { texts, makeRoom: () => void storage.update.mockImplementation(update) };
  }

  it("keeps all records, reports the problem once, and saves when there is room", async () => {
    const { device, openTab } = openBrowser();
    const tab = openTab();
    await tab.signIn("anna");
    await tab.do(say("Sit down"), say("Yesterday", { createdAt: "2026-03-08T10:00:00" }));
    const before = [...device.texts];
    const { makeRoom } = fill(device);
    await tab.saveLog("Sit down");
    await tab.do(say("Stand up"));
    expect([...device.texts]).toEqual(expect.arrayContaining(before));
    expect([tab.said(), tab.saved().length]).toEqual([["Stand up", "Yesterday"], 1]);
    // Several attempts have been refused by now, but a problem is reported once until all changes
    // are saved.
    expect(tab.report).toHaveBeenCalledTimes(1);

    // This concerns the record of 8 March, the refused changes that of 9 March, so it needn't wait
    // for them. Its first attempt fails on writing the note, and the second only deletes.
    await tab.do(clearEntries({ entryIds: tab.idsOf("Yesterday") }));
    expect([...device.texts.values()].join()).not.toContain("Yesterday");
    makeRoom();
    // Past the 15 s after which the refused changes are tried again.
    await vi.advanceTimersByTimeAsync(20_000);
    const next = openTab();
    await next.signIn("anna");
    expect([next.said(), next.saved().length]).toEqual([["Stand up"], 1]);
  });

  it("saves a session once if two tabs save it", async () => {
    const { device, openTab } = openBrowser();
    const [one, other] = [openTab(), openTab()];
    await one.signIn("anna");
    await other.signIn("anna");
    await one.do(say("Sit down"));
    const { makeRoom } = fill(device);
    await one.saveLog();
    // A refused change isn't announced to other tabs, so this one still shows the sentence and
    // saves it too.
    await other.saveLog();
    makeRoom();
    await vi.advanceTimersByTimeAsync(20_000);
    expect([one.saved().length, other.saved().length]).toEqual([1, 1]);
    expect(one.saved()).toEqual(other.saved());
  });

  it("saves the changes of a crashed page at the next start, for the right user", async () => {
    const { device, openTab } = openBrowser();
    const tab = openTab();
    await tab.signIn("anna");
    fill(device);
    await tab.do(say("Sit down"), signOut());
    // A copy of what the crashed page left, on a device with room. The old tab and its timers keep
    // to the old device and can't help.
    const { openTab: openNext, device: left } = openBrowser(Object.fromEntries(device.texts));
    const next = openNext();
    await next.signIn("bo");
    expect(next.said()).toEqual([]);
    await next.do(signOut());
    await next.signIn("anna");
    expect(next.said()).toEqual(["Sit down"]);
    expect([...left.texts.keys()].filter((key) => key.includes("unfinished"))).toEqual([]);
  });

  it.each([
    ["saved", 1],
    ["deleted", 0],
  ])("makes changes once if several tabs have them in their journal: %s", async (how, count) => {
    const { device, openTab } = openBrowser();
    const first = openTab();
    await first.signIn("anna");
    const { makeRoom } = fill(device);
    await first.do(say("Sit down"));
    // Writes the journal, which the other tab reads.
    window.dispatchEvent(new Event("pagehide"));
    await settle();
    const other = openTab();
    await other.signIn("anna");
    expect(other.said()).toEqual(["Sit down"]);
    // Now both tabs have the same change on their lists and have written it to the journal.
    window.dispatchEvent(new Event("pagehide"));
    await settle();
    makeRoom();
    if (how === "saved") await first.saveLog();
    else await first.do(clearEntries({ entryIds: first.idsOf() }));
    // Gives the other tab time for its own retry, which must find the change already made.
    await vi.advanceTimersByTimeAsync(20_000);
    const next = openTab();
    await next.signIn("anna");
    for (const tab of [first, other, next])
      expect([tab.said(), tab.saved().length]).toEqual([[], count]);
    expect([...device.texts.keys()].filter((key) => key.includes("unfinished"))).toEqual([]);
  });
});
