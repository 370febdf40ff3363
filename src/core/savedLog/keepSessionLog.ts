import type { Store } from "@reduxjs/toolkit";
import { selectUserId } from "#/organization/accountSection";
import { appState } from "#/platform/appState";
import { otherTabs } from "#/platform/otherTabs";
import { createPromiseQueue } from "#/platform/scheduling/promiseQueue";
import { wait } from "#/platform/scheduling/wait";
import type { KeyValueStorage } from "#/platform/storage/types";
import { fromLogRecords, toLogRecords } from "#/session_log/sessionLogRecords";
import { sessionLoggingReducer } from "#/session_log/sessionLoggingSection";
import type { RootState } from "#/state/RootState";
import { takeOverFormerLogs } from "../formerVersions/formerLogs";
import { type ReportProblem, reportOnce, userProblems } from "../savedState/problems";
import { replaceState } from "../savedState/replaceState";
import { recordOrEmpty, type StoredRecord } from "../savedState/storedRecord";
import { createChangeSaver } from "./changeSaver";
import type { LogChange, LogChanges } from "./logChanges";
import { folderOf, parseRecords } from "./logOnDevice";

const RETRY_MS = 15_000;
/** A log can hold years. So many records are parsed at a time, or the screen would stand still. */
const SLICE = 20;

interface Keeping {
  store: Store<RootState> & LogChanges;
  storage: KeyValueStorage;
  report: ReportProblem;
  /** Until then an earlier version's log may still stand in one record with all else. */
  isSplit?: Promise<unknown>;
  /** The log is read after the first screen is drawn, which it would delay. */
  untilFirstScreen?: () => Promise<void>;
  tabs?: typeof otherTabs;
}

/**
 * Keeps each user's session log on the device, and the one of the user who is signed in in the store.
 *
 * The device's copy counts, since several tabs may change it. A change is an action, and its reducer runs twice:
 *
 * 1. In the store, at once. `withLogChanges` lists the action.
 * 2. On the device: `createChangeSaver` reads the records that it concerns, runs the reducer on them and writes them, all
 *    in one step.
 *
 * Then this tab shows these records, with the changes on top that are still to be saved, and the other tabs read them.
 */
export function keepSessionLog(keeping: Keeping) {
  const { store, storage, report, isSplit, untilFirstScreen, tabs = otherTabs } = keeping;
  const { logChanges } = store;
  const problems = reportOnce(report);
  const turns = createPromiseQueue();
  /** The user who is signed in. */
  let userId: string | undefined;
  let isFormerTaken = false;

  const isRead = () => store.getState().sessionLogging.isRead;

  const inTurn = (ownerId: string, work: () => Promise<void>) =>
    turns.add(async () => {
      await isSplit;
      // First of all, or older entries would replace newer ones.
      if (!isFormerTaken) await takeOverFormerLogs(storage, userId ?? ownerId);
      isFormerTaken = true;
      await work();
    });

  const saver = createChangeSaver({
    logChanges,
    storage,
    report,
    inTurn,
    onSaved(ownerId, names, records) {
      tabs.tell({ ownerId, names });
      // A log that hasn't been read yet is still to come as a whole.
      if (isRead()) show(ownerId, names, records);
    },
  });

  /** Replaces the records with these names, and makes the changes again that are still to be saved. */
  function show(ownerId: string, names: string[], records: StoredRecord) {
    const showIn = (state: RootState): RootState => {
      if (selectUserId(state) !== ownerId) return state;
      const others = Object.entries(toLogRecords(state.sessionLogging)).filter(
        ([name]) => !names.some((start) => name.startsWith(start)),
      );
      const log = logChanges
        .filter((change) => change.ownerId === ownerId)
        .reduce(
          (changed, { action }) => sessionLoggingReducer(changed, action),
          fromLogRecords({ ...Object.fromEntries(others), ...records }),
        );
      return { ...state, sessionLogging: { ...log, isRead: true } };
    };
    store.dispatch(replaceState(showIn));
  }

  async function read(ownerId: string, names: string[]) {
    await saver.readJournal();
    const found = names.map((name) => storage.getStarting(folderOf(ownerId) + name));
    const texts = (await Promise.all(found)).flatMap((some) => Object.entries(some));
    const records: StoredRecord = {};
    for (let start = 0; start < texts.length; start += SLICE) {
      if (start > 0) await wait(0);
      const slice = Object.fromEntries(texts.slice(start, start + SLICE));
      Object.assign(records, parseRecords(ownerId, slice));
    }
    show(ownerId, names, records);
  }

  /** Reads the whole log of a user who has signed in, and tries until it succeeds. */
  async function open(ownerId: string) {
    await untilFirstScreen?.();
    while (userId === ownerId) {
      try {
        await inTurn(ownerId, () => read(ownerId, [""]));
        return problems.isWell();
      } catch (error) {
        problems.report(userProblems.unread, error);
        // Shows at least what is said meanwhile.
        show(ownerId, [], {});
        await wait(RETRY_MS);
      }
    }
  }

  turns
    .add(saver.readJournal)
    .then(saver.saveSoon)
    .catch((error: unknown) => report("Unreadable: changes of session logs", error));
  store.subscribe(() => {
    saver.saveSoon();
    const now = selectUserId(store.getState());
    if (now === userId) return;
    userId = now;
    if (now !== undefined) void open(now);
  });
  tabs.subscribe((message) => {
    const { ownerId, names } = recordOrEmpty(message) as Partial<LogChange>;
    if (!names || !ownerId || ownerId !== userId) return;
    // A log that hasn't been read yet is still to come as a whole.
    void inTurn(ownerId, async () => {
      if (isRead()) await read(ownerId, names);
    }).catch(() => {});
  });
  appState.onHidden(() => {
    void saver.writeJournal().catch(() => {});
    // A closing page can't tell later that these were saved: other tabs would go on showing what it has deleted.
    for (const { ownerId, names } of logChanges) tabs.tell({ ownerId, names });
  });
}
