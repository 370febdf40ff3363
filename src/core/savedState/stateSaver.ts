import { otherTabs } from "#/platform/otherTabs";
import type { OtherTabs } from "#/platform/otherTabs/types";
import type { KeyValueStorage } from "#/platform/storage/types";
import { type ReportProblem, userProblems } from "./restoreState";
import {
  entryKey,
  isSectionChanged,
  mergeFields,
  readSection,
  recordKey,
  VERSION,
  type SavedSection,
} from "./savedSections";
import { SparedRecords } from "./SparedRecords";
import { recordOrEmpty, type StoredRecord } from "./storedRecord";
import { wait } from "#/platform/scheduling/wait";

const DELAY_MS = 250;
const RETRY_MS = 15_000;
const SLICE = 250;

interface Change {
  section: SavedSection;
  value: unknown;
  /** What to write under which key; undefined empties the record. */
  records: Record<string, unknown>;
}

interface StateSaver {
  /** This is what the device holds of a section. */
  markWritten(section: SavedSection, value: unknown): void;
  /** The device holds these entries, which are not in the store yet: only emptying the section is written until `markWritten`. */
  hold(section: SavedSection, entries: string[]): void;
  isHeld(section: SavedSection): boolean;
  /** The device holds something under this key that couldn't be read. */
  spare(key: string): void;
  /** The entries that the store doesn't hold go. */
  release(section: SavedSection): void;
  stateChanged(): void;
  /** Writes everything unsaved now, as when the app may end at any moment. */
  flush(): Promise<void>;
}

/** Turns a long list into text without holding the thread for long. */
async function stringifyInSlices(value: unknown): Promise<string> {
  if (!Array.isArray(value) || value.length <= SLICE) return JSON.stringify(value) ?? "";
  const texts: string[] = [];
  for (let start = 0; start < value.length; start += SLICE) {
    if (start > 0) await wait(0);
    texts.push(JSON.stringify(value.slice(start, start + SLICE)).slice(1, -1));
  }
  return `[${texts.join(",")}]`;
}

function changeOf(
  section: SavedSection,
  value: unknown,
  written: unknown,
  onDevice: unknown,
  /** Entries that stay as they are. */
  spared: string[],
): Change {
  if (!section.isSavedByEntry) {
    const state = section.isSavedByField ? mergeFields(onDevice, value, written) : value;
    return { section, value, records: { [recordKey(section)]: { version: VERSION, state } } };
  }
  const entries = recordOrEmpty(value);
  const before = recordOrEmpty(written);
  const names = Object.keys(entries).filter((name) => entries[name] !== undefined);
  const records: Record<string, unknown> = {};
  for (const name of names)
    if (entries[name] !== before[name]) records[entryKey(section, name)] = entries[name];
  for (const name of Object.keys(before))
    if (!(name in entries)) records[entryKey(section, name)] = undefined;
  records[recordKey(section)] = { version: VERSION, entries: [...new Set([...names, ...spared])] };
  return { section, value, records };
}

/** Writes what changed, a little later, together, complete or not at all. */
export function createStateSaver(
  storage: KeyValueStorage,
  sections: SavedSection[],
  getState: () => object,
  report: ReportProblem,
  tabs: OtherTabs = otherTabs,
): StateSaver {
  const written = new Map(sections.map((section) => [section, section.initial]));
  /** What is stored of the sections that are saved by field, whichever tab has written it. */
  const onDevice = new Map(written);
  let timer: ReturnType<typeof setTimeout> | undefined;
  let saving = Promise.resolve();
  let lastRun = 0;
  let hasReported = false;
  let hasLoss = false;

  const spared = new SparedRecords(sections);
  const recordsOf = (changes: Change[]) =>
    changes.flatMap(({ records }) => Object.entries(records)).filter(([key]) => !spared.has(key));

  const held = new Set<SavedSection>();

  tabs.subscribe((message) => {
    const { key, text } = recordOrEmpty(message);
    const section = sections.find((one) => one.isSavedByField && recordKey(one) === key);
    if (!section || typeof text !== "string") return;
    const { version, state } = JSON.parse(text) as StoredRecord;
    if (version === VERSION) onDevice.set(section, state);
  });

  function noteWritten({ section, value, records }: Change, texts: Record<string, string>) {
    written.set(section, value);
    if (!section.isSavedByField) return;
    const key = recordKey(section);
    onDevice.set(section, recordOrEmpty(records[key]).state);
    if (texts[key] !== undefined) tabs.tell({ key, text: texts[key] });
  }

  function isChanged(section: SavedSection): boolean {
    if (held.has(section)) return false;
    const now = readSection(getState() as StoredRecord, section);
    return isSectionChanged(section, now, written.get(section));
  }

  function releaseEmptied() {
    for (const section of held)
      if (readSection(getState() as StoredRecord, section) === section.initial)
        held.delete(section);
  }

  function findChanges() {
    const read = (section: SavedSection) => readSection(getState() as StoredRecord, section);
    spared.releaseFormerUsers(written, read);
    return sections
      .filter(isChanged)
      .map((section) =>
        changeOf(
          section,
          read(section),
          written.get(section),
          onDevice.get(section),
          spared.entriesOf(section),
        ),
      );
  }

  function schedule(delay: number) {
    timer ??= setTimeout(() => {
      timer = undefined;
      saving = saving.then(save);
    }, delay);
  }

  async function store(
    changes: Change[],
    texts: Record<string, string>,
    run: number,
    write = storage.setMany,
  ) {
    if (changes.length === 0) return;
    try {
      await write(texts);
      for (const change of changes) noteWritten(change, texts);
      hasReported = false;
      hasLoss = false;
    } catch (error) {
      if (!hasReported) report("Could not be saved", error);
      hasReported = true;
      // A section that no longer fits on the device must not keep the others from being saved.
      for (const change of changes) {
        if (run !== lastRun) return;
        const own = Object.entries(texts).filter(([key]) => key in change.records);
        await storage.setMany(Object.fromEntries(own)).then(
          () => noteWritten(change, texts),
          (reason: unknown) => {
            if (!change.section.isContent && !hasLoss) report(userProblems.unwritten, reason);
            hasLoss ||= !change.section.isContent;
            schedule(RETRY_MS);
          },
        );
      }
    }
  }

  /** What can't be turned into text stays as last saved, and keeps nothing else from being saved. */
  const reportUnsavable = (key: string, error: unknown) =>
    report(`Could not be turned into text: ${key}`, error);

  async function save() {
    const run = ++lastRun;
    const changes = findChanges();
    const texts: Record<string, string> = {};
    for (const [key, content] of recordsOf(changes)) {
      try {
        texts[key] = await stringifyInSlices(content);
      } catch (error) {
        reportUnsavable(key, error);
      }
      if (run !== lastRun) return;
    }
    await store(changes, texts, run);
  }

  return {
    markWritten(section, value) {
      held.delete(section);
      written.set(section, value);
      if (value !== undefined) onDevice.set(section, value);
    },
    hold(section, entries) {
      held.add(section);
      written.set(section, Object.fromEntries(entries.map((entry) => [entry, undefined])));
    },
    isHeld: (section) => held.has(section),
    spare: (key) => spared.add(key),
    release: (section) => void held.delete(section),
    stateChanged() {
      releaseEmptied();
      if (!timer && sections.some(isChanged)) schedule(DELAY_MS);
    },
    async flush() {
      clearTimeout(timer);
      timer = undefined;
      const run = ++lastRun;
      const toTexts = (changes: Change[]) => {
        const texts: Record<string, string> = {};
        for (const [key, content] of recordsOf(changes)) {
          try {
            texts[key] = JSON.stringify(content) ?? "";
          } catch (error) {
            reportUnsavable(key, error);
          }
        }
        return texts;
      };
      // The long lists can be fetched again; what the user chose can't.
      const changes = findChanges();
      const [lists, others] = [true, false].map((isList) =>
        changes.filter(({ section }) => (section.isSavedByEntry && section.isContent) === isList),
      ) as [Change[], Change[]];
      await Promise.all([
        store(others, toTexts(others), run, storage.setManyBeforeEnd),
        store(lists, toTexts(lists), run),
      ]);
    },
  };
}
