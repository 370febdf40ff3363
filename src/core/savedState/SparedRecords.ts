import { entryKey, ownerOf, recordKey, type SavedSection } from "./savedSections";
import { recordOrEmpty } from "./storedRecord";

/**
 * Records that couldn't be read and may be good again at the next start: nothing is written over them, unless the
 * user whose records they are has left.
 */
export class SparedRecords {
  readonly #keys = new Set<string>();

  constructor(private readonly sections: SavedSection[]) {}

  add(key: string): void {
    this.#keys.add(key);
  }

  has(key: string): boolean {
    return this.#keys.has(key);
  }

  entriesOf(section: SavedSection): string[] {
    const start = entryKey(section, "");
    return [...this.#keys]
      .filter((key) => key.startsWith(start))
      .map((key) => key.slice(start.length));
  }

  /** Once their user is gone, the device counts as holding them, so that they go with the rest. */
  releaseFormerUsers(
    written: Map<SavedSection, unknown>,
    read: (section: SavedSection) => unknown,
  ): void {
    const account = this.sections.find(({ name }) => name === "account");
    if (!account || this.#keys.size === 0) return;
    const owner = ownerOf(written.get(account));
    if (owner === undefined || owner === ownerOf(read(account))) return;
    for (const section of this.sections) {
      const entries = this.entriesOf(section);
      if (entries.length > 0)
        written.set(section, {
          ...recordOrEmpty(written.get(section)),
          ...Object.fromEntries(entries.map((entry) => [entry, undefined])),
        });
      else if (this.has(recordKey(section))) written.set(section, undefined);
    }
    this.#keys.clear();
  }
}
