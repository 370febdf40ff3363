import type { Store } from "@reduxjs/toolkit";
import { appState } from "#/platform/appState";
import { otherTabs } from "#/platform/otherTabs";
import { createPromiseQueue } from "#/platform/scheduling/promiseQueue";
import { wait } from "#/platform/scheduling/wait";
import type { Changes, KeyValueStorage } from "#/platform/storage/types";
import type { RootState } from "../store";
import { stateRestored } from "./earlyActions";
import { takeOverFormerLogs } from "./formerLogs";
import { createJournal } from "./journal";
import { type OwnChange, type OwnChanges, ownerOf } from "./ownChanges";
import { folderOf, ownSections, type Place, sectionOf } from "./ownSections";
import { type ReportProblem, userProblems } from "./restoreState";
import { isRecord, parseText, recordOrEmpty, type StoredRecord } from "./storedRecord";

const RETRY_MS = 15_000;
/** Records read at once: a log can hold years. */
const SLICE = 20;
const UNFINISHED = "lumaro.unfinishedChanges/";
/** Always read along: they decide whether anything is written down. */
const SETTINGS = "settings";

/** A damaged record costs no more than itself: the next one takes its place. */
function parseRecords(place: Place, texts: [key: string, text: string][]): StoredRecord {
  const records: StoredRecord = {};
  for (const [key, text] of texts) {
    const value = parseText(text);
    // The store walks through what is not frozen at the first change.
    if (isRecord(value)) records[key.slice(folderOf(place).length)] = Object.freeze(value);
  }
  return records;
}

/** What the changes make of the texts that the device holds of the records which they concern. */
function applyChanges(changes: OwnChange[], texts: Record<string, string>): Changes {
  const place = changes[0]!;
  const { reducer, toRecords, fromRecords } = sectionOf(place);
  const before = parseRecords(place, Object.entries(texts));
  const after = changes.reduce((state, { action }) => reducer(state, action), fromRecords(before));
  const result: Changes = Object.fromEntries(Object.keys(texts).map((key) => [key, null]));
  for (const [name, record] of Object.entries(toRecords(after))) {
    const key = folderOf(place) + name;
    const text = record === before[name] ? texts[key] : JSON.stringify(record);
    if (text === texts[key]) delete result[key];
    else result[key] = text!;
  }
  return result;
}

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
  const turns = createPromiseQueue();
  let ownerId: string | undefined;
  let saving: Promise<void> | undefined;
  /** So many changes are left that the device has refused. */
  let refusedCount = 0;
  /** What the user knows of already. */
  const told = new Set<string>();
  let nextTry: ReturnType<typeof setTimeout> | undefined;
  const journal = createJournal<OwnChange>(storage, UNFINISHED);
  let areFormerTaken = false;

  function tellOnce(problem: string, error: unknown) {
    if (!told.has(problem)) report(problem, error);
    told.add(problem);
  }

  const inTurn = (place: Place, work: () => Promise<void>) =>
    turns.add(async () => {
      // Before all else, or what is older would come over what is newer.
      if (!areFormerTaken) await takeOverFormerLogs(storage, ownerId ?? place.ownerId);
      areFormerTaken = true;
      await work();
    });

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
        tellOnce(userProblems.unread, error);
        // What is made meanwhile is there to be seen.
        show(place, [], {});
        await wait(RETRY_MS);
      }
    }
  }

  /** All of them or none. */
  async function write(changes: OwnChange[]) {
    const { ownerId: id, key } = changes[0]!;
    const names = [...new Set(changes.flatMap((change) => change.names))];
    const starts = [SETTINGS, ...names].map((name) => folderOf({ ownerId: id, key }) + name);
    await storage.update(starts, (texts) => applyChanges(changes, texts));
    for (const change of changes) ownChanges.splice(ownChanges.indexOf(change), 1);
    tabs.tell({ ownerId: id, key, names });
  }

  /** One by one, so that deleting can make room. What the device refuses goes with the next that concerns the same. */
  async function save() {
    const refused: OwnChange[] = [];
    for (let next; (next = ownChanges.find((change) => !refused.includes(change)));) {
      const change = next;
      const together = ownChanges.filter(
        (one) => one === change || (refused.includes(one) && concernSame(one, change)),
      );
      try {
        await inTurn(change, () => write(together));
      } catch (error) {
        tellOnce(userProblems.unwritten, error);
        refused.push(change);
      }
    }
    refusedCount = ownChanges.length;
    clearTimeout(nextTry);
    if (refusedCount > 0) {
      nextTry = setTimeout(saveSoon, RETRY_MS, true);
      return;
    }
    told.clear();
    await journal.remove().catch(() => {});
  }
  function saveSoon(isAgain = false) {
    if (isAgain || ownChanges.length > refusedCount)
      saving ??= save().finally(() => {
        saving = undefined;
        saveSoon();
      });
  }

  async function takeUpFormer() {
    // Several tabs may have put down the same, which does no harm.
    ownChanges.push(...journal.read(await storage.getStarting(UNFINISHED)));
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

  return { settled: async () => void (await saving) };
}
