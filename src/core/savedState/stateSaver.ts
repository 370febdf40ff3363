import { otherTabs } from "#/platform/otherTabs";
import type { KeyValueStorage } from "#/platform/storage/types";
import { type ReportProblem, reportOnce, userProblems } from "./problems";
import type { SavedEntry } from "./restoreState";
import { entryKey, readSection, recordKey, type SavedSection, VERSION } from "./savedSections";
import { hasChangedFields, mergeFields } from "./sharedFields";
import { parseText, recordOrEmpty, type StoredRecord } from "./storedRecord";

const DELAY_MS = 250;
const RETRY_MS = 15_000;

interface Change {
  section: SavedSection;
  /** What the device holds of it afterwards. */
  value: unknown;
  /** What to write under which key; undefined empties the record. */
  records: StoredRecord;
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
  const problems = reportOnce(report);
  let timer: ReturnType<typeof setTimeout> | undefined;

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
      return { section, value: held, records };
    }
    if (!section.isSavedByField) records[recordKey(section)] = { version: VERSION, state: value };
    else if (hasChangedFields(value, before)) {
      const state = mergeFields(onDevice.get(section), value, before);
      records[recordKey(section)] = { version: VERSION, state };
    }
    return { section, value, records };
  }

  const findChanges = (among = sections) =>
    among
      .filter((section) => read(section) !== written.get(section))
      .map(changeOf)
      .filter(({ records }) => Object.keys(records).length > 0);

  async function write(changes: Change[], setMany: typeof storage.setMany) {
    const records = changes.flatMap((change) => Object.entries(change.records));
    const texts = Object.fromEntries(
      records.map(([key, record]) => [key, JSON.stringify(record) ?? ""]),
    );
    await setMany(texts);
    for (const { section, value, records: own } of changes) {
      const key = recordKey(section);
      written.set(section, value);
      if (!section.isSavedByField) continue;
      onDevice.set(section, recordOrEmpty(own[key]).state);
      tabs.tell({ key, text: texts[key] });
    }
  }

  function schedule(delay: number) {
    timer ??= setTimeout(() => void save(findChanges()), delay);
  }

  /** Hands all over before it returns: the app may end at any moment. */
  async function save(changes: Change[], setMany = storage.setMany): Promise<void> {
    clearTimeout(timer);
    timer = undefined;
    if (changes.length === 0) return;
    try {
      await write(changes, setMany);
    } catch {
      // What no longer fits on the device must not keep the rest from being saved.
      for (const { section } of changes)
        await write(findChanges([section]), storage.setMany).catch((error: unknown) => {
          problems.report(section.isContent ? "Could not be saved" : userProblems.unwritten, error);
          schedule(RETRY_MS);
        });
    }
    if (!timer) problems.isWell();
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
    async flush() {
      // The long lists can be fetched again; what the user chose can't.
      const changes = findChanges();
      const isList = ({ section }: Change) => section.isSavedByEntry;
      await Promise.all([
        save(
          changes.filter((change) => !isList(change)),
          storage.setManyBeforeEnd,
        ),
        save(changes.filter(isList)),
      ]);
    },
  };
}
