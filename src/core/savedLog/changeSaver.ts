import type { KeyValueStorage } from "#/platform/storage/types";
import { NOTE } from "#/session_log/sessionLogRecords";
import { createJournal } from "../savedState/journal";
import { type ReportProblem, reportOnce, userProblems } from "../savedState/problems";
import type { StoredRecord } from "../savedState/storedRecord";
import { type LogChange, withEarlier } from "./logChanges";
import { changeRecords, folderOf } from "./logOnDevice";

const RETRY_MS = 15_000;
const JOURNAL = "lumaro.unfinishedChanges/";
/** Read for every change: the settings say whether anything is logged, and most changes write to the note. */
const ALWAYS_READ = ["settings", NOTE];

interface Saving {
  /** The changes that the device has yet to make, oldest first. */
  logChanges: LogChange[];
  storage: KeyValueStorage;
  report: ReportProblem;
  /** Runs work while nothing else reads or changes the logs in this page. */
  inTurn(ownerId: string, work: () => Promise<void>): Promise<void>;
  /** Hands over the records that the device holds now under these names. */
  onSaved(ownerId: string, names: string[], records: StoredRecord): void;
}

/**
 * Makes the changes on the device, each in one step of reading and writing. What the device refuses is tried again, and
 * lies in a journal meanwhile, from which another tab or the next start makes it if this page ends before.
 */
export function createChangeSaver({ logChanges, storage, report, inTurn, onSaved }: Saving) {
  const journal = createJournal<LogChange>(storage, JOURNAL);
  const problems = reportOnce(report);
  const refused = new Set<LogChange>();
  let saving: Promise<void> | undefined;
  let nextTry: ReturnType<typeof setTimeout> | undefined;

  const keepOnly = (left: LogChange[]) => void logChanges.splice(0, Infinity, ...left);

  /** Adds what other tabs and former runs have left in the journal, and drops what another tab has made. */
  async function readJournal() {
    const texts = await storage.getStarting(JOURNAL);
    const left = logChanges.filter((change) => !journal.isDone(change, texts));
    keepOnly(journal.inOrder([...left, ...journal.read(texts)]));
  }

  async function save(change: LogChange) {
    // Else a sentence from a closed tab would come back after it was saved or deleted here.
    await readJournal();
    if (!logChanges.includes(change)) return;
    const { ownerId } = change;
    const changes = withEarlier(logChanges, change);
    const names = [...new Set([...ALWAYS_READ, ...changes.flatMap((one) => one.names)])];
    const note = folderOf(ownerId) + NOTE;
    let records: StoredRecord = {};

    const update = (isNoted: boolean) =>
      storage.update([JOURNAL, ...names.map((name) => folderOf(ownerId) + name)], (texts) => {
        const left = changes.filter((one) => !journal.isDone(one, texts));
        const actions = left.map(({ action }) => action);
        const changed = changeRecords(ownerId, actions, texts);
        records = changed.records;
        if (!isNoted && changed.changes[note]) delete changed.changes[note];
        // Found here, since more may have been added while this step waited for its turn.
        const others = logChanges.filter((one) => !changes.includes(one));
        return { ...changed.changes, ...journal.removalExcept(others) };
      });
    // A full device may have no room for the note, but can still delete.
    await update(true).catch(() => update(false));
    keepOnly(logChanges.filter((one) => !changes.includes(one)));
    onSaved(ownerId, names, records);
  }

  const findNext = () => logChanges.find((change) => !refused.has(change));

  async function saveAll() {
    for (let next = findNext(); next; next = findNext()) {
      const change = next;
      try {
        await inTurn(change.ownerId, () => save(change));
        // This change may have made room for the refused ones.
        refused.clear();
      } catch (error) {
        problems.report(userProblems.unwritten, error);
        refused.add(change);
        // Written to the journal at once, or a crash would lose the change.
        await journal.write(logChanges).catch(() => {});
      }
    }
    clearTimeout(nextTry);
    if (logChanges.length > 0) {
      nextTry = setTimeout(tryAgain, RETRY_MS);
      return;
    }
    problems.isWell();
    await journal.clear().catch(() => {});
  }

  function saveSoon() {
    if (!findNext()) return;
    saving ??= saveAll().finally(() => {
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
    readJournal,
    /** To be called when the page may end. */
    writeJournal: () => journal.write(logChanges),
  };
}
