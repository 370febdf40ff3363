import { otherTabs } from "#/platform/otherTabs";
import { wait } from "#/platform/scheduling/wait";
import type { KeyValueStorage } from "#/platform/storage/types";
import { type ReportProblem, type SavedEntry, userProblems } from "./restoreState";
import {
  entryKey,
  hasChangedFields,
  mergeFields,
  readSection,
  recordKey,
  type SavedSection,
  VERSION,
} from "./savedSections";
import type { SavedTexts } from "./savedTexts";
import { parseText, recordOrEmpty, type StoredRecord } from "./storedRecord";

const DELAY_MS = 250;
const RETRY_MS = 15_000;
const SLICE = 250;

interface Change {
  section: SavedSection;
  /** What the device holds of it afterwards. */
  value: unknown;
  /** What to write under which key; undefined empties the record. */
  records: StoredRecord;
  texts: SavedTexts;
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

/** Writes what changed, a little later, together, complete or not at all. */
export function createStateSaver(
  storage: KeyValueStorage,
  sections: SavedSection[],
  getState: () => object,
  report: ReportProblem,
  tabs = otherTabs,
) {
  /** What this tab has read or written of each section. */
  const written = new Map(sections.map((section) => [section, section.initial]));
  /** What the device holds of the sections that are saved by field, whichever tab has written it. */
  const onDevice = new Map(written);
  /** Keys of entries that the device holds and the store doesn't yet. They stay until their section is emptied. */
  const late = new Set<string>();
  /** Problems that the user knows of. */
  const told = new Set<string>();
  let timer: ReturnType<typeof setTimeout> | undefined;
  let saving = Promise.resolve();
  let lastRun = 0;

  const read = (section: SavedSection) => readSection(getState() as StoredRecord, section);

  tabs.subscribe((message) => {
    const { key, text } = recordOrEmpty(message);
    const section = sections.find((one) => one.isSavedByField && recordKey(one) === key);
    const { version, state } = recordOrEmpty(parseText(String(text)));
    if (section && version === VERSION) onDevice.set(section, state);
  });

  function changeOf(section: SavedSection): Change {
    const [value, before] = [read(section), written.get(section)];
    const records: StoredRecord = {};
    const change: Change = { section, value, records, texts: {} };
    if (section.isSavedByEntry) {
      const [now, was] = [recordOrEmpty(value), recordOrEmpty(before)];
      const held: StoredRecord = {};
      for (const name of new Set([...Object.keys(was), ...Object.keys(now)])) {
        const key = entryKey(section, name);
        if (name in now || late.has(key)) held[name] = now[name];
        if (name in now ? now[name] !== was[name] : !late.has(key)) records[key] = now[name];
      }
      if (Object.keys(records).length > 0)
        records[recordKey(section)] = { version: VERSION, entries: Object.keys(held) };
      return { ...change, value: held };
    }
    if (!section.isSavedByField) records[recordKey(section)] = { version: VERSION, state: value };
    else if (hasChangedFields(value, before)) {
      const state = mergeFields(onDevice.get(section), value, before);
      records[recordKey(section)] = { version: VERSION, state };
    }
    return change;
  }

  const findChanges = () =>
    sections
      .filter((section) => read(section) !== written.get(section))
      .map(changeOf)
      .filter(({ records }) => Object.keys(records).length > 0);

  function schedule(delay: number) {
    timer ??= setTimeout(() => {
      timer = undefined;
      saving = saving.then(() => save());
    }, delay);
  }

  function noteWritten({ section, value, records, texts }: Change) {
    written.set(section, value);
    if (!section.isSavedByField) return;
    const key = recordKey(section);
    onDevice.set(section, recordOrEmpty(records[key]).state);
    tabs.tell({ key, text: texts[key] });
  }

  /** What no longer fits on the device must not keep the rest from being saved. */
  async function write(changes: Change[], run: number, setMany = storage.setMany): Promise<void> {
    if (changes.length === 0) return;
    try {
      await setMany(Object.assign({}, ...changes.map(({ texts }) => texts)) as SavedTexts);
      changes.forEach(noteWritten);
    } catch (error) {
      if (changes.length > 1) {
        for (const change of changes) if (run === lastRun) await write([change], run);
        return;
      }
      const isContent = changes[0]!.section.isContent;
      const problem = isContent ? "Could not be saved" : userProblems.unwritten;
      if (!told.has(problem)) report(problem, error);
      told.add(problem);
      schedule(RETRY_MS);
    }
  }

  /** Where the app may end at any moment, all is handed over before this returns. */
  async function save(isEnding = false): Promise<void> {
    const run = ++lastRun;
    const changes = findChanges();
    for (const { records, texts } of changes)
      for (const [key, content] of Object.entries(records)) {
        try {
          texts[key] = isEnding
            ? (JSON.stringify(content) ?? "")
            : await stringifyInSlices(content);
        } catch (error) {
          // It stays as last saved.
          report(`Could not be turned into text: ${key}`, error);
        }
        if (run !== lastRun) return;
      }
    if (isEnding) {
      // The long lists can be fetched again; what the user chose can't.
      const isList = ({ section }: Change) => section.isSavedByEntry;
      const choices = changes.filter((change) => !isList(change));
      await Promise.all([
        write(choices, run, storage.setManyBeforeEnd),
        write(changes.filter(isList), run),
      ]);
    } else await write(changes, run);
    if (!timer) told.clear();
  }

  return {
    /** This is what the device holds of a section. */
    markWritten(section: SavedSection, value: unknown) {
      written.set(section, value);
      if (value !== undefined) onDevice.set(section, value);
    },
    /** The device holds this entry. Without its content it comes later, or goes when the section has been emptied. */
    markEntry({ section, name }: SavedEntry, content?: unknown) {
      const key = entryKey(section, name);
      if (content === undefined) late.add(key);
      else late.delete(key);
      written.set(section, { ...recordOrEmpty(written.get(section)), [name]: content });
    },
    isLate: ({ section, name }: SavedEntry) => late.has(entryKey(section, name)),
    stateChanged() {
      for (const section of late.size > 0 ? sections : [])
        if (read(section) === section.initial)
          for (const key of late) if (key.startsWith(entryKey(section, ""))) late.delete(key);
      if (!timer && findChanges().length > 0) schedule(DELAY_MS);
    },
    /** Writes everything unsaved now. */
    flush() {
      clearTimeout(timer);
      timer = undefined;
      return save(true);
    },
  };
}
