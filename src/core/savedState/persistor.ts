import type { Store, UnknownAction } from "@reduxjs/toolkit";
import { appState } from "#/platform/appState";
import { Listeners } from "#/platform/Listeners";
import { isPhone } from "#/platform/target";
import type { KeyValueStorage } from "#/platform/storage/types";
import type { RootState } from "#/state/RootState";
import { signOut } from "#/state/signOut";
import { beginStartup } from "#/state/startupLimit";
import type { EarlyActions } from "./earlyActions";
import { createJournal } from "./journal";
import { type ReportProblem, userProblems } from "./problems";
import { readSavedTexts } from "./readSavedTexts";
import { replaceState } from "./replaceState";
import { readEntry, type Restored, restoreState, type SavedEntry } from "./restoreState";
import {
  entryKey,
  findSavedSections,
  isSavedKey,
  PERSIST_KEY,
  placeSection,
  readSection,
} from "./savedSections";
import type { SavedTexts } from "./savedTexts";
import { createStateSaver } from "./stateSaver";
import { parseText, recordOrEmpty } from "./storedRecord";

export interface Persistor {
  /** Resolves when the saved state is in the store. Where it is late, the app has opened without. */
  restored: Promise<{ isLate: boolean }>;
  isRestored(): boolean;
  /** Whether the phrases of the user's language, if there are any, are in the store too. */
  arePhrasesRestored(): boolean;
  subscribe(listener: () => void): () => void;
}

/** How long the start waits for the saved state. It goes on without, and joins the two when the state comes. */
const LONGEST_RESTORE_MS = 7000;
/** Most of what is late comes soon, and there is nothing to tell then. */
const TELL_AFTER_MS = 5000;
/** Long lists can be fetched again. */
const LONGEST_ACTION = 100_000;

/**
 * Restores the saved part of the store, then keeps it saved. (Session logs are kept by `keepSessionLog`.)
 *
 * 1. Read: every section's record, all at once, and one by one where one can't be read, which then counts as missing.
 *    The state of an earlier version is split into sections first.
 * 2. Joined: the sections take their places in one step. What former runs have left to do is done again on top, then
 *    what has been done since this start, which is remembered until then (`earlyActions`).
 * 3. The app opens. A storage that is silent or fails holds it back for 7 seconds at most: then 1 and 2 come later.
 * 4. Read when the first screen stands: the phrases, language by language, those of the user first.
 * 5. Written from then on: each section that changes, a moment later, and all at once when the app goes out of sight.
 *
 * Before 2 nothing is written but the early actions, so that nothing comes over what hasn't been read. Later any change
 * is written. Tabs share `settings`, `personalization` and `account`, and write only the fields that were changed in them.
 * Phrases that haven't been read yet stay on the device, unless a sign-out empties their section.
 */
export function createPersistor(
  store: Store<RootState> & EarlyActions,
  storage: KeyValueStorage,
  report: ReportProblem,
  /** The phrases must not take its time. */
  untilFirstScreen: () => Promise<void> = async () => {},
  /** What has been read of the saved state already. */
  savedTexts?: Promise<SavedTexts>,
): Persistor {
  const sections = findSavedSections(store.getState());
  const saver = createStateSaver(storage, sections, store.getState, report);
  const listeners = new Listeners();
  const early = createJournal<UnknownAction>(
    storage,
    `${PERSIST_KEY}/earlyActions/`,
    LONGEST_ACTION,
  );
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

  /** Puts what was saved in the store, and on top of it what has been done since. */
  function join({ sections: saved }: Restored, formerActions: UnknownAction[]) {
    store.dispatch(
      replaceState((unsaved) => {
        const initial = sections.map((section) => ({ section, value: section.initial }));
        const merged = [...initial, ...saved].reduce(
          (joined, { section, value }) => placeSection(joined, section, value),
          unsaved,
        );
        const redone = store.redo(merged, formerActions);
        // What isn't saved has seen the early actions already.
        const others = Object.entries(unsaved).filter(([key]) => !isSavedKey(key));
        return { ...redone, ...Object.fromEntries(others) };
      }),
    );
    for (const { section, value, isMigrated } of saved)
      saver.markWritten(section, isMigrated ? undefined : value);
  }

  /** One by one, so that the thread is free in between. */
  async function restoreLate(entries: SavedEntry[]) {
    if (entries.length === 0) return;
    await untilFirstScreen();
    // Whoever waits for them fetches them instead.
    setTimeout(() => open("phrases"), LONGEST_RESTORE_MS);
    for (const entry of entries) {
      const { section, name } = entry;
      const text = await storage.getItem(entryKey(section, name)).catch(() => null);
      const content = readEntry(section, parseText(text));
      const entriesNow = recordOrEmpty(readSection(store.getState(), section));
      // A sign-out has emptied the section meanwhile, or what was fetched is newer.
      if (content === undefined || !saver.isLate(entry) || name in entriesNow) continue;
      saver.markEntry(entry, content);
      store.dispatch(
        replaceState((state) => placeSection(state, section, { ...entriesNow, [name]: content })),
      );
      open("phrases");
    }
  }

  async function start() {
    const limit = setTimeout(() => {
      // The gates that follow have had their time as well.
      beginStartup(0);
      openWithout(new Error("Storage does not answer"));
    }, LONGEST_RESTORE_MS);
    const texts = await readSavedTexts(storage, sections, report, openWithout, savedTexts);
    clearTimeout(limit);
    const restored = restoreState(texts, sections, report);
    const formerActions = early.read(texts);
    const isSessionOver = [...formerActions, ...store.earlyActions].some(signOut.match);
    // Whoever asked for something then gets no answer any more.
    join(
      restored,
      formerActions.filter(({ type }) => !type.includes("/fetch")),
    );
    store.forgetEarlyActions();
    for (const entry of restored.lateEntries)
      saver.markEntry(entry, isSessionOver ? null : undefined);
    isComplete = true;
    store.subscribe(stateChanged);
    saver.stateChanged();
    void restoreLate(restored.lateEntries)
      .catch((error: unknown) => report("Phrases are unavailable", error))
      .finally(() => open("phrases"));
    // Both at once: what has been done again must not be done once more by the next start.
    void Promise.all([saver.flush(), early.clear()]).catch((error: unknown) =>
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
    saver.stateChanged();
    if (!isPhone || appState.current() === "active" || isSavingHidden) return;
    isSavingHidden = true;
    void Promise.resolve().then(() => {
      isSavingHidden = false;
      saveBeforeEnd().catch(() => {});
    });
  }

  return {
    restored: start(),
    isRestored: () => done.state,
    arePhrasesRestored: () => done.phrases,
    subscribe: listeners.add,
  };
}
