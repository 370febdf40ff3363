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
  /** Resolves when the saved state is in the store. With `isLate`, the app has opened before. */
  restored: Promise<{ isLate: boolean }>;
  isRestored(): boolean;
  /** Whether the phrases of the user's language, if there are any, are in the store too. */
  arePhrasesRestored(): boolean;
  subscribe(listener: () => void): () => void;
}

/** How long the start waits for the saved state. Then the app opens without, and takes it over when it comes. */
const LONGEST_RESTORE_MS = 7000;
/** Mostly the saved state comes soon after, and the user needs no notice. */
const TELL_AFTER_MS = 5000;
/** Longer actions aren't written down for the next start: they hold lists that can be fetched again. */
const LONGEST_ACTION = 100_000;

/**
 * Restores the saved part of the store, then keeps it saved. (Session logs are kept by `keepSessionLog`.)
 *
 * 1. It reads the records of all sections at once. If that fails, it reads them one by one and leaves out the bad ones.
 *    The state of an earlier version is split into sections first.
 * 2. It puts them in the store in one step, and runs the early actions on them: those that came since this start
 *    (`earlyActions`), behind those that a former run has left.
 * 3. The app opens. After 7 seconds without the saved state it opens all the same, and 1 and 2 follow when they can.
 * 4. It reads the phrases once the first screen is drawn, language by language, the user's first.
 * 5. From then on it writes each section that changes, a moment later, or at once when the app goes out of sight.
 *
 * Before step 2 only the early actions are written, or initial values would replace what hasn't been read yet. Tabs
 * share `settings`, `personalization` and `account`: each writes only the fields that were changed in it. Phrases that
 * haven't been read yet stay on the device, unless a sign-out empties their section.
 */
export function createPersistor(
  store: Store<RootState> & EarlyActions,
  storage: KeyValueStorage,
  report: ReportProblem,
  /** Reading the phrases would delay the first screen. */
  untilFirstScreen: () => Promise<void> = async () => {},
  /** The saved state, where it was asked for before this code was loaded. */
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

  /** Opens the app before the saved state is there. */
  function openWithout(error: unknown) {
    if (done.state) return;
    report("Saved state is late", error);
    setTimeout(() => !isComplete && report(userProblems.unread), TELL_AFTER_MS);
    isLate = true;
    open("phrases");
    open("state");
  }

  /** Puts the saved sections in the store, and runs the early actions on them. */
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

  /** Reads the phrases language by language, so that the screen stays responsive. */
  async function restoreLate(entries: SavedEntry[]) {
    if (entries.length === 0) return;
    await untilFirstScreen();
    // Screens that wait for phrases fetch them then.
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
      // The gates that follow must not wait as long once more.
      beginStartup(0);
      openWithout(new Error("Storage does not answer"));
    }, LONGEST_RESTORE_MS);
    const texts = await readSavedTexts(storage, sections, report, openWithout, savedTexts);
    clearTimeout(limit);
    const restored = restoreState(texts, sections, report);
    const formerActions = early.read(texts);
    const isSessionOver = [...formerActions, ...store.earlyActions].some(signOut.match);
    // Nothing waits any more for what a former run fetched.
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
    // Both at once, or the next start could run the early actions a second time.
    void Promise.all([saver.flush(), early.clear()]).catch((error: unknown) =>
      report("Early actions could not be removed", error),
    );
    open("state");
    return { isLate };
  }

  const saveBeforeEnd = () => (isComplete ? saver.flush() : early.write(store.earlyActions));
  appState.onHidden(() => void saveBeforeEnd().catch(() => {}));

  /** In the background Android runs no timers and may end the app at any moment, so changes are written at once. */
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
