import type { KeyValueStorage } from "#/platform/storage/types";
import { NOTE } from "#/session_log/sessionLogRecords";
import { createJournal } from "../savedState/journal";
import { type ReportProblem, reportOnce, userProblems } from "../savedState/problems";
import type { SavedTexts } from "../savedState/savedTexts";
import type { StoredRecord } from "../savedState/storedRecord";
import { type OwnChange, withEarlier } from "./ownChanges";
import { changeRecords, folderOf } from "./ownSections";

const RETRY_MS = 15_000;
const UNFINISHED = "lumaro.unfinishedChanges/";
/** Always read along: they decide whether anything is written down. */
const SETTINGS = "settings";

interface Saving {
  /** What is left to do. Whatever is done leaves it. */
  ownChanges: OwnChange[];
  storage: KeyValueStorage;
  report: ReportProblem;
  /** Nobody reads meanwhile. */
  inTurn(change: OwnChange, work: () => Promise<void>): Promise<void>;
  /** The device holds these records now, among those whose names begin so. */
  onSaved(change: OwnChange, names: string[], records: StoredRecord): void;
}

/**
 * Makes the changes on the device, each in one step with reading and writing. What is refused is tried again, and put
 * down for the next start where the app may end before.
 */
export function createChangeSaver({ ownChanges, storage, report, inTurn, onSaved }: Saving) {
  const journal = createJournal<OwnChange>(storage, UNFINISHED);
  const problems = reportOnce(report);
  const refused = new Set<OwnChange>();
  let saving: Promise<void> | undefined;
  let nextTry: ReturnType<typeof setTimeout> | undefined;

  const forget = (done: OwnChange[]) =>
    void ownChanges.splice(0, Infinity, ...ownChanges.filter((change) => !done.includes(change)));

  /** Takes up what former runs and other tabs have put down, and lets go of what another tab has made. */
  async function catchUp() {
    const unfinished = await storage.getStarting(UNFINISHED);
    const left = ownChanges.filter((change) => !journal.isDone(change, unfinished));
    const all = journal.inOrder([...left, ...journal.read(unfinished)]);
    ownChanges.splice(0, Infinity, ...all);
  }

  async function write(change: OwnChange) {
    // Or what a closed tab has said would come after what is made of it here.
    await catchUp();
    if (!ownChanges.includes(change)) return;
    const changes = withEarlier(ownChanges, change);
    const names = [...new Set([NOTE, ...changes.flatMap((one) => one.names)])];
    const concerned = [SETTINGS, ...names].map((name) => folderOf(change) + name);
    const note = folderOf(change) + NOTE;
    let records: StoredRecord = {};
    const make = (isNoted: boolean) => (texts: SavedTexts) => {
      const left = changes.filter((one) => !journal.isDone(one, texts));
      const others = ownChanges.filter((one) => !changes.includes(one));
      const actions = left.map(({ action }) => action);
      const changed = changeRecords(change, actions, texts);
      records = changed.records;
      if (!isNoted && changed.changes[note]) delete changed.changes[note];
      return { ...changed.changes, ...journal.removalExcept(others) };
    };
    const prefixes = [UNFINISHED, ...concerned];
    // A device without room for the note still deletes.
    await storage.update(prefixes, make(true)).catch(() => storage.update(prefixes, make(false)));
    forget(changes);
    onSaved(change, names, records);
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
        // A crash would lose it.
        await journal.write(ownChanges).catch(() => {});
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

  return {
    saveSoon,
    catchUp,
    putDown: () => journal.write(ownChanges),
  };
}
