import { createAction, type Action, type Reducer, type Store } from "@reduxjs/toolkit";
import { appState } from "#/platform/appState";
import type { KeyValueStorage } from "#/platform/storage/types";
import { restoreState, type ReportProblem, type Restored } from "./restoreState";
import { findSavedSections, placeSection, readSection } from "./savedSections";
import { createStateSaver } from "./stateSaver";
import { recordOrEmpty, type StoredRecord } from "./storedRecord";

const LONGEST_RESTORE_MS = 10_000;

export interface Persistor {
  isRestored(): boolean;
  /** Whether the phrases of the user's language are in the store too. */
  arePhrasesRestored(): boolean;
  subscribe(listener: () => void): () => void;
  /** Resolves when everything changed so far is on the device, or could not be put there. */
  flush(): Promise<void>;
}

const stateRestored = createAction<(state: object) => object>("savedState/restored");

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
  /** Phrases of the other languages must not take the time of the first screen. */
  untilFirstScreen: () => Promise<void> = async () => {},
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
    const restored = await inTime(restoreState(storage, sections, report));
    for (const { section, value, isMigrated } of restored.sections) {
      saver.markWritten(section, isMigrated ? undefined : value);
    }
    store.dispatch(
      stateRestored((state) =>
        restored.sections.reduce<StoredRecord>(
          (merged, { section, value }) => placeSection(merged, section, value),
          state as StoredRecord,
        ),
      ),
    );
    return restored;
  }

  async function restorePhrases({ phrases, readEntries }: Restored) {
    if (!phrases) return;
    const { section, first, others } = phrases;
    let saved = readSection(store.getState() as StoredRecord, section);

    /** Adds what was read to what is newer, unless a sign-out has emptied the section meanwhile. */
    const add = async (reading: Promise<StoredRecord>) => {
      const entries = await reading;
      if (!saver.isHeld(section)) return;
      const all = { ...recordOrEmpty(saved), ...entries };
      store.dispatch(
        stateRestored((state) => {
          const current = readSection(state as StoredRecord, section);
          const joined = current === saved ? all : { ...entries, ...recordOrEmpty(current) };
          return placeSection(state as StoredRecord, section, joined);
        }),
      );
      saved = all;
    };

    await add(inTime(readEntries(section, first)));
    open("phrases");
    await untilFirstScreen();
    for (const name of others) await add(readEntries(section, [name]));
    if (saver.isHeld(section)) saver.markWritten(section, saved);
    saver.stateChanged();
  }

  /** What can't be read may still be good: this run doesn't write over it. */
  const leaveAlone = (error: unknown) => report("Saved state is unavailable", error);

  async function start() {
    try {
      const restored = await restore();
      const { phrases } = restored;
      if (phrases) saver.hold(phrases.section, [...phrases.first, ...phrases.others]);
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
