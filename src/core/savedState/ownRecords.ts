import type { Store } from "@reduxjs/toolkit";
import { appState } from "#/platform/appState";
import { otherTabs } from "#/platform/otherTabs";
import { createPromiseQueue } from "#/platform/scheduling/promiseQueue";
import { wait } from "#/platform/scheduling/wait";
import type { KeyValueStorage } from "#/platform/storage/types";
import type { RootState } from "../store";
import { stateRestored } from "./earlyActions";
import { takeOverFormerLogs } from "./formerLogs";
import { createJournal } from "./journal";
import { type OwnChange, type OwnChanges, ownerOf } from "./ownChanges";
import {
  changeRecords,
  folderOf,
  ownSections,
  parseRecords,
  type Place,
  sectionOf,
} from "./ownSections";
import { type ReportProblem, reportOnce, userProblems } from "./problems";
import { recordOrEmpty, type StoredRecord } from "./storedRecord";

const RETRY_MS = 15_000;
/** Records read at once: a log can hold years. */
const SLICE = 20;
const UNFINISHED = "lumaro.unfinishedChanges/";
/** Always read along: they decide whether anything is written down. */
const SETTINGS = "settings";

const concernSame = (one: OwnChange, other: OwnChange) =>
  folderOf(one) === folderOf(other) &&
  one.names.some((name) =>
    other.names.some((start) => name.startsWith(start) || start.startsWith(name)),
  );

interface Keeping {
  store: Store & OwnChanges;
  storage: KeyValueStorage;
  report: ReportProblem;
  /** The log must not take its time. */
  untilFirstScreen?: () => Promise<void>;
  tabs?: typeof otherTabs;
}

/**
 * Keeps what users make, and shows each their own.
 *
 * What lies on the device counts. The store shows what was read of it, with the changes on top that are still on their
 * way. A change is an action, and its reducer runs twice: at once in the store, and on the device in one step with the
 * reading and writing, whichever tab has been there before. So no tab writes what it remembers, and what doesn't fit
 * leaves everything as it was.
 */
export function keepOwnRecords(keeping: Keeping) {
  const { store, storage, report, untilFirstScreen, tabs = otherTabs } = keeping;
  const { ownChanges } = store;
  const problems = reportOnce(report);
  const turns = createPromiseQueue();
  const journal = createJournal<OwnChange>(storage, UNFINISHED);
  /** Changes that the device has no room for. */
  const refused = new Set<OwnChange>();
  let ownerId: string | undefined;
  let saving: Promise<void> | undefined;
  let nextTry: ReturnType<typeof setTimeout> | undefined;
  let areFormerTaken = false;

  const inTurn = (place: Place, work: () => Promise<void>) =>
    turns.add(async () => {
      // Before all else, or what is older would come over what is newer.
      if (!areFormerTaken) await takeOverFormerLogs(storage, ownerId ?? place.ownerId);
      areFormerTaken = true;
      await work();
    });

  const forget = (done: OwnChange[]) =>
    void ownChanges.splice(0, Infinity, ...ownChanges.filter((change) => !done.includes(change)));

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
    const unfinished = await storage.getStarting(UNFINISHED);
    forget(ownChanges.filter((change) => journal.isDone(change, unfinished)));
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
        return await inTurn(place, () => read(place, [""]));
      } catch (error) {
        problems.report(userProblems.unread, error);
        // What is made meanwhile is there to be seen.
        show(place, [], {});
        await wait(RETRY_MS);
      }
    }
  }

  /** With what was refused before it and concerns the same: all of them or none. */
  async function write(change: OwnChange) {
    if (!ownChanges.includes(change)) return;
    const changes = [change];
    for (const earlier of ownChanges.slice(0, ownChanges.indexOf(change)).reverse())
      if (changes.some((one) => concernSame(one, earlier))) changes.unshift(earlier);
    const names = [...new Set(changes.flatMap((one) => one.names))];
    const records = [SETTINGS, ...names].map((name) => folderOf(change) + name);
    await storage.update([UNFINISHED, ...records], (texts) => {
      const left = changes.filter((one) => !journal.isDone(one, texts));
      return { ...changeRecords(change, left, texts), ...journal.removalOf(left) };
    });
    forget(changes);
    tabs.tell({ ownerId: change.ownerId, key: change.key, names });
  }

  const findNext = () => ownChanges.find((change) => !refused.has(change));

  /** One by one, so that deleting can make room for what was refused. */
  async function save() {
    for (let next; (next = findNext());) {
      const change = next;
      try {
        await inTurn(change, () => write(change));
        refused.clear();
      } catch (error) {
        problems.report(userProblems.unwritten, error);
        refused.add(change);
      }
    }
    clearTimeout(nextTry);
    if (ownChanges.length > 0) {
      nextTry = setTimeout(tryAgain, RETRY_MS);
      return;
    }
    problems.isWell();
    await journal.clear().catch(() => {});
  }
  function saveSoon() {
    if (!findNext()) return;
    saving ??= save().finally(() => {
      saving = undefined;
      saveSoon();
    });
  }
  function tryAgain() {
    refused.clear();
    saveSoon();
  }

  async function takeUpFormer() {
    ownChanges.unshift(...journal.read(await storage.getStarting(UNFINISHED)));
    saveSoon();
  }
  turns.add(takeUpFormer).catch((error: unknown) => report("Unreadable: own changes", error));

  store.subscribe(() => {
    saveSoon();
    const now = ownerOf(store.getState() as RootState);
    if (now === ownerId) return;
    ownerId = now;
    if (now !== undefined) for (const { key } of ownSections) void open({ ownerId: now, key });
  });
  tabs.subscribe((message) => {
    const { names, ...place } = recordOrEmpty(message) as unknown as OwnChange;
    if (names && place.ownerId === ownerId)
      void inTurn(place, () => read(place, names)).catch(() => {});
  });
  appState.onHidden(() => void journal.write(ownChanges).catch(() => {}));
}
