import type { Store, UnknownAction } from "@reduxjs/toolkit";
import { appState } from "#/platform/appState";
import { Listeners } from "#/platform/Listeners";
import { wait } from "#/platform/scheduling/wait";
import { isPhone } from "#/platform/target";
import type { KeyValueStorage } from "#/platform/storage/types";
import { signOut } from "#/state/signOut";
import { beginStartup } from "#/state/startupLimit";
import { type EarlyActions, isForLog, stateRestored } from "./earlyActions";
import { restoreLog } from "./restoreLog";
import { restoreState, type ReportProblem, type Restored, userProblems } from "./restoreState";
import {
  findSavedSections,
  isOfLog,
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
  /** Whether the session log holds what was said before this start. */
  isLogRestored(): boolean;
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

/** What was done before the saved state came, in case the app ends earlier still. */
const EARLY = `${PERSIST_KEY}/earlyActions/`;
/** The same for the session log, which comes after the rest. */
const EARLY_LOG = `${EARLY}log/`;
/** Long lists can be fetched again. */
const LONGEST_EARLY_ACTION = 100_000;

function textOfEarly(actions: UnknownAction[]): string {
  const texts = actions.map((action) => JSON.stringify(action));
  return `[${texts.filter((text) => text.length < LONGEST_EARLY_ACTION).join(",")}]`;
}

interface FormerActions {
  keys: string[];
  actions: UnknownAction[];
  logActions: UnknownAction[];
}

/** Restores the saved part of the store, then keeps it saved. It always ends up restored, with what could be read. */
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
  const done = { state: false, phrases: false, log: false };
  const logSections = sections.filter(isOfLog);
  const firstSections = sections.filter(
    (section) => section.group === undefined || !isOfLog(section),
  );
  let isLate = false;
  let isComplete = false;
  let logRestored: Promise<void> | undefined;
  const ownEarlyKey = `${EARLY}${Date.now()}`;
  const ownLogKey = `${EARLY_LOG}${Date.now()}`;
  /** Those of the two that were written. */
  const ownKeys = new Set<string>();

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

  /** What former runs did that never saw their saved state. */
  async function readEarlyActions(): Promise<FormerActions> {
    const texts = await (savedTexts ?? storage.getStarting(EARLY));
    const own = [ownEarlyKey, ownLogKey];
    const keys = Object.keys(texts).filter((key) => key.startsWith(EARLY) && !own.includes(key));
    const read = (wanted: string[]) =>
      wanted
        .sort()
        .flatMap((key) => JSON.parse(texts[key]!) as UnknownAction[])
        // Whoever asked for something then gets no answer any more.
        .filter(({ type }) => !type.includes("/fetch"));
    return {
      keys,
      actions: read(keys.filter((key) => !key.startsWith(EARLY_LOG))),
      logActions: read(keys),
    };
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
    return merged;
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
    const restored = await untilDone(() =>
      restoreState({ storage, report, spare: saver.spare }, firstSections, savedTexts),
    );
    const former = await readEarlyActions().catch((error: unknown) => {
      report("Unreadable: earlyActions", error);
      return { keys: [], actions: [], logActions: [] };
    });
    clearTimeout(limit);
    const { phrases } = restored;
    const isSessionOver = [...former.actions, ...store.earlyActions].some(signOut.match);
    const base = join(restored, former.actions);
    for (const section of logSections) saver.pause(section);
    if (phrases) saver.hold(phrases.section, phrases.cultures);
    if (phrases && isSessionOver) saver.release(phrases.section);
    isComplete = true;
    store.subscribe(stateChanged);
    saver.stateChanged();
    void restorePhrases(restored)
      .catch((error: unknown) => report("Phrases are unavailable", error))
      .finally(() => open("phrases"));
    logRestored = finishWithLog(base, former).catch((error: unknown) =>
      report("Early actions could not be removed", error),
    );
    open("state");
    return { isLate };
  }

  async function finishWithLog(base: StoredRecord, { keys, logActions }: FormerActions) {
    await untilFirstScreen();
    const log = { store, storage, saver, report, base, sections: logSections };
    await untilDone(() => restoreLog({ ...log, formerActions: logActions }));
    store.forgetEarlyActions();
    open("log");
    // Both at once: what has been done again must not be done once more by the next start.
    await Promise.all([saver.flush(), storage.removeMany([...keys, ...ownKeys])]);
  }
  async function saveEarlyActions(key: string, actions: UnknownAction[]) {
    if (actions.length === 0) return;
    ownKeys.add(key);
    await storage.setManyBeforeEnd({ [key]: textOfEarly(actions) });
  }
  async function saveBeforeEnd() {
    if (!isComplete) return saveEarlyActions(ownEarlyKey, store.earlyActions);
    const log = done.log ? [] : store.earlyActions.filter(isForLog);
    await Promise.all([saver.flush(), saveEarlyActions(ownLogKey, log)]);
  }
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
    isLogRestored: () => done.log,
    subscribe: listeners.add,
    async flush() {
      await restored;
      await logRestored;
      await saver.flush();
    },
  };
}
