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

/** Restores the saved part of the store, then keeps it saved. It always ends up restored, with what could be read. */
export function createPersistor(
  store: Store,
  storage: KeyValueStorage,
  report: ReportProblem,
): Persistor {
  const sections = findSavedSections(store.getState() as object);
  const saver = createStateSaver(storage, sections, store.getState, report);
  const listeners = new Set<() => void>();
  let isRestored = false;

  function open() {
    isRestored = true;
    listeners.forEach((listener) => listener());
  }

  async function restore() {
    let limit: ReturnType<typeof setTimeout> | undefined;
    const tooLate = new Promise<never>((_, reject) => {
      limit = setTimeout(() => reject(new Error("Storage does not answer")), LONGEST_RESTORE_MS);
    });
    try {
      const restored = await Promise.race([restoreState(storage, sections, report), tooLate]);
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
    } finally {
      clearTimeout(limit);
      open();
    }
  }

  /** Adds what was left for later to sections that were not emptied meanwhile, as by a sign-out. */
  async function restoreLateEntries({ sections: early, readLateEntries }: Restored) {
    for (const { section, entries } of await readLateEntries()) {
      const restored = early.find((candidate) => candidate.section === section)?.value;
      const saved = { ...entries, ...recordOrEmpty(restored) };
      saver.markWritten(section, saved);
      store.dispatch(
        stateRestored((state) => {
          const current = readSection(state as StoredRecord, section);
          if (current === section.initial) return state;
          const joined = current === restored ? saved : { ...entries, ...recordOrEmpty(current) };
          return placeSection(state as StoredRecord, section, joined);
        }),
      );
    }
  }

  async function start() {
    try {
      await restoreLateEntries(await restore());
    } catch (error) {
      // What can't be read may still be good: this run leaves it alone.
      report("Saved state is unavailable", error);
      return;
    }
    store.subscribe(saver.stateChanged);
    saver.stateChanged();
    appState.onHidden(() => void saver.flush());
  }
  const starting = start();

  return {
    isRestored: () => isRestored,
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
