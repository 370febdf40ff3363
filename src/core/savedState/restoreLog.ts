import type { Store, UnknownAction } from "@reduxjs/toolkit";
import type { KeyValueStorage } from "#/platform/storage/types";
import { type EarlyActions, isForLog, stateRestored } from "./earlyActions";
import { type ReportProblem, restoreState } from "./restoreState";
import { placeSection, readSection, type SavedSection } from "./savedSections";
import type { createStateSaver } from "./stateSaver";
import type { StoredRecord } from "./storedRecord";

interface LogRestoring {
  store: Store & EarlyActions;
  storage: KeyValueStorage;
  saver: ReturnType<typeof createStateSaver>;
  report: ReportProblem;
  /** The log's own section, then the parts that are saved apart. */
  sections: SavedSection[];
  /** With the log's section as it was read at the start. */
  base: StoredRecord;
  formerActions: UnknownAction[];
}

/** Reads years of entries, and does again on them what was said, deleted or saved since the start. */
export async function restoreLog(log: LogRestoring): Promise<void> {
  const { store, storage, saver, report, base } = log;
  const [whole, ...parts] = log.sections;
  if (!whole) return;
  const source = { storage, report, spare: saver.spare };
  const read = await restoreState(source, parts, undefined, true);
  const saved = read.sections.reduce(
    (joined, { section, value }) => placeSection(joined, section, value),
    base,
  );
  store.dispatch(
    stateRestored((state, { redo }) => {
      const before = placeSection(state as StoredRecord, whole, readSection(saved, whole));
      const redone = redo(before, log.formerActions, isForLog) as StoredRecord;
      return placeSection(state as StoredRecord, whole, readSection(redone, whole));
    }),
  );
  saver.markWritten(whole, readSection(saved, whole));
  for (const part of parts) {
    const isThere = read.sections.some(({ section }) => section === part);
    const value = readSection(saved, part);
    const isOfOlderForm = !isThere && value !== part.initial;
    saver.markWritten(part, isOfOlderForm ? undefined : value);
    // What it still holds itself goes as well.
    if (isOfOlderForm) saver.markWritten(whole, undefined);
  }
  saver.stateChanged();
}
