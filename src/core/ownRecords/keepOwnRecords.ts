import type { Store } from "@reduxjs/toolkit";
import { appState } from "#/platform/appState";
import { otherTabs } from "#/platform/otherTabs";
import { createPromiseQueue } from "#/platform/scheduling/promiseQueue";
import { wait } from "#/platform/scheduling/wait";
import type { KeyValueStorage } from "#/platform/storage/types";
import { takeOverFormerLogs } from "../formerVersions/formerLogs";
import { ownerOf, stateRestored } from "../savedState/earlyActions";
import { type ReportProblem, reportOnce, userProblems } from "../savedState/problems";
import { recordOrEmpty, type StoredRecord } from "../savedState/storedRecord";
import type { RootState } from "#/state/RootState";
import { createChangeSaver } from "./changeSaver";
import type { OwnChange, OwnChanges } from "./ownChanges";
import { folderOf, ownSections, parseRecords, type Place, sectionOf } from "./ownSections";

const RETRY_MS = 15_000;
/** Records read at once: a log can hold years. */
const SLICE = 20;

interface Keeping {
  store: Store & OwnChanges;
  storage: KeyValueStorage;
  report: ReportProblem;
  /** Until then an earlier version's logs may still stand in one record with all else. */
  isSplit?: Promise<unknown>;
  /** The log must not take its time. */
  untilFirstScreen?: () => Promise<void>;
  tabs?: typeof otherTabs;
}

/**
 * Keeps what users make, and shows each their own.
 *
 * What lies on the device counts. The store shows what was read of it, with the changes on top that are still on their
 * way. A change is an action, and its reducer runs twice:
 *
 * 1. In the store, at once. There the change is noted (`withOwnChanges`).
 * 2. On the device, in one step with reading and writing (`createChangeSaver`). So no tab writes what it remembers, and
 *    what doesn't fit leaves everything as it was.
 *
 * Then the other tabs read the records that it concerned.
 */
export function keepOwnRecords(keeping: Keeping) {
  const { store, storage, report, isSplit, untilFirstScreen, tabs = otherTabs } = keeping;
  const { ownChanges } = store;
  const problems = reportOnce(report);
  const turns = createPromiseQueue();
  /** Who is signed in. */
  let ownerId: string | undefined;
  let areFormerTaken = false;

  const inTurn = (place: Place, work: () => Promise<void>) =>
    turns.add(async () => {
      await isSplit;
      // Before all else, or what is older would come over what is newer.
      if (!areFormerTaken) await takeOverFormerLogs(storage, ownerId ?? place.ownerId);
      areFormerTaken = true;
      await work();
    });

  const saver = createChangeSaver({
    ownChanges,
    storage,
    report,
    inTurn,
    onSaved(change, names, records) {
      tabs.tell({ ownerId: change.ownerId, key: change.key, names });
      // Another tab may have changed them before. What hasn't been read yet is still to come as a whole.
      if ((store.getState() as RootState)[change.key].isRead) show(change, names, records);
    },
  });

  /** Puts what was read in place of the records whose names begin so. */
  function show(place: Place, names: string[], read: StoredRecord) {
    const { reducer, toRecords, fromRecords } = sectionOf(place);
    const showIn = (state: RootState) => {
      if (ownerOf(state) !== place.ownerId) return state;
      const others = Object.entries(toRecords(state[place.key])).filter(
        ([name]) => !names.some((start) => name.startsWith(start)),
      );
      const shown = ownChanges
        .filter((change) => folderOf(change) === folderOf(place))
        .reduce(
          (own, { action }) => reducer(own, action),
          fromRecords({ ...Object.fromEntries(others), ...read }),
        );
      return { ...state, [place.key]: { ...shown, isRead: true } };
    };
    store.dispatch(stateRestored((state) => showIn(state as RootState)));
  }

  async function read(place: Place, names: string[]) {
    // A part of what hasn't been read yet would pass for the whole.
    if (!names.includes("") && !(store.getState() as RootState)[place.key].isRead) return;
    await saver.catchUp();
    const found = names.map((name) => storage.getStarting(folderOf(place) + name));
    const texts = (await Promise.all(found)).flatMap((some) => Object.entries(some));
    const records: StoredRecord = {};
    for (let start = 0; start < texts.length; start += SLICE) {
      if (start > 0) await wait(0);
      Object.assign(records, parseRecords(place, texts.slice(start, start + SLICE)));
    }
    show(place, names, records);
  }

  async function open(place: Place) {
    if (place.key === "sessionLogging") await untilFirstScreen?.();
    while (ownerId === place.ownerId) {
      try {
        await inTurn(place, () => read(place, [""]));
        return problems.isWell();
      } catch (error) {
        problems.report(userProblems.unread, error);
        // What is made meanwhile is there to be seen.
        show(place, [], {});
        await wait(RETRY_MS);
      }
    }
  }

  turns
    .add(saver.catchUp)
    .then(saver.saveSoon)
    .catch((error: unknown) => report("Unreadable: own changes", error));
  store.subscribe(() => {
    saver.saveSoon();
    const now = ownerOf(store.getState() as object);
    if (now === ownerId) return;
    ownerId = now;
    if (now !== undefined) for (const { key } of ownSections) void open({ ownerId: now, key });
  });
  tabs.subscribe((message) => {
    const { names, ...place } = recordOrEmpty(message) as unknown as OwnChange;
    if (names && place.ownerId === ownerId)
      void inTurn(place, () => read(place, names)).catch(() => {});
  });
  appState.onHidden(() => void saver.putDown().catch(() => {}));
}
