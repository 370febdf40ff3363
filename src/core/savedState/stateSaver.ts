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
  /** The section's value, as the device holds it once the records are written. */
  value: unknown;
  /** The records to write, by key. An undefined one is emptied. */
  records: StoredRecord;
}

/** Writes changed sections to the device, a quarter of a second later and all in one step. */
export function createStateSaver(
  storage: KeyValueStorage,
  sections: SavedSection[],
  getState: () => object,
  report: ReportProblem,
  tabs = otherTabs,
) {
  /** Each section as this tab last read or wrote it. */
  const written = new Map(sections.map((section) => [section, section.initial]));
  /** The sections that are saved by field as any tab last wrote them. */
  const onDevice = new Map(written);
  /**
   * Keys of entries that are on the device and not yet in the store. They are only removed when their section is
   * emptied.
   */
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

  /** The entries that have changed, and the list of all. */
  function findChangedEntries(section: SavedSection): Change {
    const [now, before] = [recordOrEmpty(read(section)), recordOrEmpty(written.get(section))];
    const value: StoredRecord = {};
    const records: StoredRecord = {};
    for (const name of new Set([...Object.keys(before), ...Object.keys(now)])) {
      const key = entryKey(section, name);
      if (name in now) {
        value[name] = now[name];
        if (now[name] !== before[name]) records[key] = now[name];
      } else if (late.has(key)) value[name] = undefined;
      else records[key] = undefined;
    }
    if (Object.keys(records).length > 0)
      records[recordKey(section)] = { version: VERSION, entries: Object.keys(value) };
    return { section, value, records };
  }

  function findChange(section: SavedSection): Change {
    if (section.isSavedByEntry) return findChangedEntries(section);
    const [value, before] = [read(section), written.get(section)];
    const { isSavedByField } = section;
    if (isSavedByField && !hasChangedFields(value, before)) return { section, value, records: {} };
    const state = isSavedByField ? mergeFields(onDevice.get(section), value, before) : value;
    return { section, value, records: { [recordKey(section)]: { version: VERSION, state } } };
  }

  const findChanges = (among = sections) =>
    among
      .filter((section) => read(section) !== written.get(section))
      .map(findChange)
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

  /** Starts writing before it returns, since the app may end at any moment. */
  async function save(changes: Change[], setMany = storage.setMany): Promise<void> {
    clearTimeout(timer);
    timer = undefined;
    if (changes.length === 0) return;
    try {
      await write(changes, setMany);
    } catch {
      // One by one: a section that no longer fits on the device must not keep the others from being saved.
      for (const { section } of changes)
        await write(findChanges([section]), storage.setMany).catch((error: unknown) => {
          problems.report(section.isContent ? "Could not be saved" : userProblems.unwritten, error);
          schedule(RETRY_MS);
        });
    }
    if (!timer) problems.isWell();
  }

  return {
    /** Tells what the device holds of a section. */
    markWritten(section: SavedSection, value: unknown) {
      written.set(section, value);
      if (value !== undefined) onDevice.set(section, value);
    },
    /** Tells that the device holds an entry, which without its content is still to be read. */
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
    /** Writes all changes at once. */
    async flush() {
      // Only what can't be fetched again is kept safe from the end of the page: that place has little room.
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
