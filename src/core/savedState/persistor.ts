import type { Store, UnknownAction } from "@reduxjs/toolkit";
import { appState } from "#/platform/appState";
import { Listeners } from "#/platform/Listeners";
import { wait } from "#/platform/scheduling/wait";
import { isPhone } from "#/platform/target";
import type { KeyValueStorage } from "#/platform/storage/types";
import { signOut } from "#/state/signOut";
import { beginStartup } from "#/state/startupLimit";
import { type EarlyActions, stateRestored } from "./earlyActions";
import { createJournal } from "./journal";
import { restoreState, type ReportProblem, type Restored, userProblems } from "./restoreState";
import { takeOverFormerState } from "./formerState";
import {
  findSavedSections,
  isSavedKey,
  PERSIST_KEY,
  placeSection,
  readSection,
} from "./savedSections";
import type { SavedTexts } from "./savedTexts";
import { createStateSaver } from "./stateSaver";
import { recordOrEmpty, type StoredRecord } from "./storedRecord";

export interface Persistor {
  /** Resolves when the saved state is in the store. Where it is late, the app has opened without. */
  restored: Promise<{ isLate: boolean }>;
  isRestored(): boolean;
  /** Whether the phrases of the user's language, if there are any, are in the store too. */
  arePhrasesRestored(): boolean;
  subscribe(listener: () => void): () => void;
  /** Resolves when everything changed so far is on the device, or could not be put there. */
  flush(): Promise<void>;
}

/** How long the start waits for the saved state. It goes on without, and joins the two when the state comes. */
const LONGEST_RESTORE_MS = 7000;
/** Most of what is late comes soon, and there is nothing to tell then. */
const TELL_AFTER_MS = 5000;
const FIRST_PAUSE_MS = 500;
const LONGEST_PAUSE_MS = 15_000;

/**
 * Restores the saved part of the store, then keeps it saved. (What users make is kept by `keepOwnRecords`.)
 *
 * 1. Read: every section's record, all at once. The state of an earlier version is split into sections first.
 * 2. Joined: the sections take their places in one step. What former runs have left to do is done again on top, then
 *    what has been done since this start, which is remembered until then (`earlyActions`).
 * 3. The app opens. A storage that is silent or fails holds it back for 7 seconds at most: then 1 and 2 come later.
 * 4. Read when the first screen stands: the phrases, language by language, those of the user first.
 * 5. Written from then on: each section that changes, a moment later, and all at once when the app goes out of sight.
 *
 * Before 2 nothing is written but the early actions, so that nothing comes over what hasn't been read. Later a section is
 * - free: any change is written. Tabs share `settings`, `personalization` and `account`, and write only the fields that
 *   were changed in them;
 * - held, while the device has more of it than the store: it is only written once it has been emptied here;
 * - spared, in whole or in part, where its record can't be read: nothing comes over that until its user has left.
 */
export function createPersistor(
  store: Store & EarlyActions,
  storage: KeyValueStorage,
  report: ReportProblem,
  /** The phrases must not take its time. */
  untilFirstScreen: () => Promise<void> = async () => {},
  /** What has been read of the saved state already. */
  savedTexts?: Promise<SavedTexts>,
): Persistor {
  const sections = findSavedSections(store.getState() as object);
  const saver = createStateSaver(storage, sections, store.getState, report);
  const listeners = new Listeners();
  const early = createJournal<UnknownAction>(storage, `${PERSIST_KEY}/earlyActions/`);
  const done = { state: false, phrases: false };
  let isLate = false;
  let isComplete = false;

  function open(part: keyof typeof done) {
    if (done[part]) return;
    done[part] = true;
    listeners.tell();
  }

  /** Opens with what is there: nobody waits beside a patient for a browser that another tab keeps busy. */
  function openWithout(error: unknown) {
    if (done.state) return;
    report("Saved state is late", error);
    setTimeout(() => !isComplete && report(userProblems.unread), TELL_AFTER_MS);
    isLate = true;
    open("phrases");
    open("state");
  }

  /** What can't be read may still be good, so nothing is written over it, and it is asked for until it comes. */
  async function untilDone<T>(read: () => Promise<T>): Promise<T> {
    for (let pause = FIRST_PAUSE_MS; ; pause = Math.min(1.5 * pause, LONGEST_PAUSE_MS)) {
      try {
        return await read();
      } catch (error) {
        openWithout(error);
        savedTexts = undefined;
        await wait(pause);
      }
    }
  }

  /** Gives what was saved, without what was done since. */
  function join({ sections: saved }: Restored, formerActions: UnknownAction[]) {
    let merged: StoredRecord = {};
    store.dispatch(
      stateRestored((state, { redo }) => {
        const unsaved = state as StoredRecord;
        const initial = sections.reduce<StoredRecord>(
          (joined, section) => placeSection(joined, section, section.initial),
          unsaved,
        );
        merged = saved.reduce<StoredRecord>(
          (joined, { section, value }) => placeSection(joined, section, value),
          initial,
        );
        const redone = redo(merged, formerActions) as StoredRecord;
        return Object.fromEntries(
          Object.keys(unsaved).map((key) => [key, (isSavedKey(key) ? redone : unsaved)[key]]),
        );
      }),
    );
    for (const { section, isMigrated } of saved)
      saver.markWritten(section, isMigrated ? undefined : readSection(merged, section));
  }

  /** Language by language, so that the thread is free in between. */
  async function restorePhrases({ phrases, readEntry }: Restored) {
    if (!phrases) return;
    const { section, cultures } = phrases;
    let saved = recordOrEmpty(readSection(store.getState() as StoredRecord, section));
    await untilFirstScreen();
    // Whoever waits for them fetches them instead.
    setTimeout(() => open("phrases"), LONGEST_RESTORE_MS);
    for (const culture of cultures) {
      const entry = await readEntry(section, culture);
      // A sign-out has emptied the section meanwhile.
      if (!saver.isHeld(section)) return;
      if (entry === undefined) continue;
      const before = saved;
      saved = { ...saved, [culture]: entry };
      store.dispatch(
        stateRestored((state) => {
          const current = readSection(state as StoredRecord, section);
          // What was fetched meanwhile is newer.
          const joined =
            current === before ? saved : { [culture]: entry, ...recordOrEmpty(current) };
          return placeSection(state as StoredRecord, section, joined);
        }),
      );
      open("phrases");
    }
    saver.markWritten(section, saved);
    saver.stateChanged();
  }

  async function start() {
    const limit = setTimeout(() => {
      // The gates that follow have had their time as well.
      beginStartup(0);
      openWithout(new Error("Storage does not answer"));
    }, LONGEST_RESTORE_MS);
    const restored = await untilDone(async () => {
      const texts = await savedTexts?.catch(() => undefined);
      const former = texts
        ? texts[PERSIST_KEY]
        : await storage.getItem(PERSIST_KEY).catch(() => undefined);
      if (former) savedTexts = takeOverFormerState(storage, sections);
      return restoreState({ storage, report, spare: saver.spare }, sections, savedTexts);
    });
    const formerActions = await early.read(savedTexts).catch((error: unknown) => {
      report("Unreadable: earlyActions", error);
      return [];
    });
    clearTimeout(limit);
    const { phrases } = restored;
    const isSessionOver = [...formerActions, ...store.earlyActions].some(signOut.match);
    // Whoever asked for something then gets no answer any more.
    join(
      restored,
      formerActions.filter(({ type }) => !type.includes("/fetch")),
    );
    store.forgetEarlyActions();
    if (phrases) saver.hold(phrases.section, phrases.cultures);
    if (phrases && isSessionOver) saver.release(phrases.section);
    isComplete = true;
    store.subscribe(stateChanged);
    saver.stateChanged();
    void restorePhrases(restored)
      .catch((error: unknown) => report("Phrases are unavailable", error))
      .finally(() => open("phrases"));
    // Both at once: what has been done again must not be done once more by the next start.
    void Promise.all([saver.flush(), early.remove()]).catch((error: unknown) =>
      report("Early actions could not be removed", error),
    );
    open("state");
    return { isLate };
  }

  const saveBeforeEnd = () => (isComplete ? saver.flush() : early.write(store.earlyActions));
  appState.onHidden(() => void saveBeforeEnd().catch(() => {}));

  /** What comes later still: Android runs no timers then, and may end the app at any moment. */
  let isSavingHidden = false;
  function stateChanged() {
    if (!isPhone || appState.current() === "active") return saver.stateChanged();
    if (isSavingHidden) return;
    isSavingHidden = true;
    void Promise.resolve().then(() => {
      isSavingHidden = false;
      saveBeforeEnd().catch(() => {});
    });
  }

  const restored = start();
  return {
    restored,
    isRestored: () => done.state,
    arePhrasesRestored: () => done.phrases,
    subscribe: listeners.add,
    async flush() {
      await restored;
      await saver.flush();
    },
  };
}
