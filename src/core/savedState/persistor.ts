import { createAction, type Action, type Reducer, type Store } from "@reduxjs/toolkit";
import { appState } from "#/platform/appState";
import type { KeyValueStorage } from "#/platform/storage/types";
import { restoreState, type ReportProblem, type Restored } from "./restoreState";
import { findSavedSections, placeSection, readSection } from "./savedSections";
import type { SavedTexts } from "./savedTexts";
import { createStateSaver } from "./stateSaver";
import { recordOrEmpty, type StoredRecord } from "./storedRecord";

const LONGEST_RESTORE_MS = 10_000;

export interface Persistor {
  isRestored(): boolean;
  /** Whether the phrases of the user's language, if there are any, are in the store too. */
  arePhrasesRestored(): boolean;
  subscribe(listener: () => void): () => void;
  /** Resolves when everything changed so far is on the device, or could not be put there. */
  flush(): Promise<void>;
}

export const stateRestored = createAction<(state: object) => object>("savedState/restored");

/** Lets the restored sections take the place of the initial ones in one step. */
export function withRestoredState<State extends object, A extends Action, Preloaded>(
  reducer: Reducer<State, A, Preloaded>,
): Reducer<State, A, Preloaded> {
  return (state, action) =>
    stateRestored.match(action)
      ? (action.payload(state as State) as State)
      : reducer(state, action);
}

async function inTime<T>(reading: Promise<T>): Promise<T> {
  let limit: ReturnType<typeof setTimeout> | undefined;
  const tooLate = new Promise<never>((_, reject) => {
    limit = setTimeout(() => reject(new Error("Storage does not answer")), LONGEST_RESTORE_MS);
  });
  try {
    return await Promise.race([reading, tooLate]);
  } finally {
    clearTimeout(limit);
  }
}

/** Restores the saved part of the store, then keeps it saved. It always ends up restored, with what could be read. */
export function createPersistor(
  store: Store,
  storage: KeyValueStorage,
  report: ReportProblem,
  /** The phrases must not take its time. */
  untilFirstScreen: () => Promise<void> = async () => {},
  /** What has been read of the saved state already. */
  savedTexts?: Promise<SavedTexts>,
): Persistor {
  const sections = findSavedSections(store.getState() as object);
  const saver = createStateSaver(storage, sections, store.getState, report);
  const listeners = new Set<() => void>();
  const done = { state: false, phrases: false };

  function open(part: keyof typeof done) {
    if (done[part]) return;
    done[part] = true;
    listeners.forEach((listener) => listener());
  }

  async function restore() {
    const restored = await inTime(restoreState(storage, sections, report, savedTexts));
    let merged: StoredRecord = {};
    store.dispatch(
      stateRestored((state) => {
        merged = restored.sections.reduce<StoredRecord>(
          (joined, { section, value }) => placeSection(joined, section, value),
          state as StoredRecord,
        );
        return merged;
      }),
    );
    for (const { section, isMigrated } of restored.sections)
      saver.markWritten(section, isMigrated ? undefined : readSection(merged, section));
    return restored;
  }

  /** Language by language, so that the thread is free in between. */
  async function restorePhrases({ phrases, readEntry }: Restored) {
    if (!phrases) return;
    const { section, cultures } = phrases;
    let saved = recordOrEmpty(readSection(store.getState() as StoredRecord, section));
    await untilFirstScreen();
    for (const culture of cultures) {
      const entry = await inTime(readEntry(section, culture));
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

  /** What can't be read may still be good: this run doesn't write over it. */
  const leaveAlone = (error: unknown) => report("Saved state is unavailable", error);

  async function start() {
    try {
      const restored = await restore();
      const { phrases } = restored;
      if (phrases) saver.hold(phrases.section, phrases.cultures);
      store.subscribe(saver.stateChanged);
      saver.stateChanged();
      appState.onHidden(() => void saver.flush());
      void restorePhrases(restored)
        .catch(leaveAlone)
        .finally(() => open("phrases"));
      open("state");
    } catch (error) {
      leaveAlone(error);
      done.phrases = true;
      open("state");
    }
  }
  const starting = start();

  return {
    isRestored: () => done.state,
    arePhrasesRestored: () => done.phrases,
    subscribe(listener) {
      listeners.add(listener);
      return () => listeners.delete(listener);
    },
    async flush() {
      await starting;
      await saver.flush();
    },
  };
}
