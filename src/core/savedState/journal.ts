import type { Changes, KeyValueStorage } from "#/platform/storage/types";
import type { SavedTexts } from "./savedTexts";
import { isRecord, parseText } from "./storedRecord";

/**
 * Unfinished work, written down so that the next start or another tab can finish it if this page ends before. Each item
 * has a record of its own, which is removed in the same step in which the work is done. So it is done only once.
 */
export function createJournal<Item extends object>(
  storage: KeyValueStorage,
  start: string,
  longestItem = Infinity,
) {
  const keys = new WeakMap<Item, string>();
  /** All records that this page has read or written, by key. True once they are known to have reached the device. */
  const records = new Map<string, boolean>();
  let lastTime = 0;

  function keyOf(item: Item): string {
    const known = keys.get(item);
    if (known) return known;
    // Keys sort by time. Two items of one millisecond must not share it.
    lastTime = Math.max(lastTime + 1, Date.now());
    const key = `${start}${lastTime}.${Math.random()}`;
    keys.set(item, key);
    return key;
  }

  return {
    /** Gives the items that are new to this page. */
    read(texts: SavedTexts): Item[] {
      const found = Object.keys(texts).filter((key) => key.startsWith(start) && !records.has(key));
      return found.sort().flatMap((key) => {
        records.set(key, true);
        // New items must come behind these, also if the clock was set back.
        lastTime = Math.max(lastTime, Number.parseInt(key.slice(start.length)) || 0);
        const item = parseText(texts[key]);
        if (!isRecord(item)) return [];
        keys.set(item as Item, key);
        return [item as Item];
      });
    },
    /** Sorts items by the time at which they were made. */
    inOrder(items: Item[]): Item[] {
      const keyed = items.map((item) => ({ item, key: keyOf(item) }));
      return keyed.sort((one, other) => (one.key < other.key ? -1 : 1)).map(({ item }) => item);
    },
    async write(items: Item[]): Promise<void> {
      const texts: SavedTexts = Object.fromEntries(
        items
          .filter((item) => !records.has(keyOf(item)))
          .map((item) => [keyOf(item), JSON.stringify(item)] as const)
          .filter(([, text]) => text.length < longestItem),
      );
      const written = Object.keys(texts);
      if (written.length === 0) return;
      for (const key of written) records.set(key, false);
      // A full browser keeps them beside the database. A full phone refuses them.
      storage.setManyBeforeEnd(texts).catch(() => {});
      // Checks at once which ones were kept: a record that is missing later has been finished by another tab.
      const kept = await storage.getStarting(start).catch((): SavedTexts => ({}));
      // This page may have finished and cleared some meanwhile.
      for (const key of written.filter((one) => records.has(one)))
        if (key in kept) records.set(key, true);
        else records.delete(key);
    },
    /** Whether another tab has finished an item, given all records that are on the device now. */
    isDone: (item: Item, texts: SavedTexts) =>
      records.get(keyOf(item)) === true && !(keyOf(item) in texts),
    /** Removes the records of all items but these. To be made in the same step as the work itself. */
    removalExcept(left: Item[]): Changes {
      const keysLeft = new Set(left.map(keyOf));
      const done = [...records.keys()].filter((key) => !keysLeft.has(key));
      return Object.fromEntries(done.map((key) => [key, null]));
    },
    /** Removes all records, when no work is left. */
    async clear(): Promise<void> {
      const all = [...records.keys()];
      if (all.length === 0) return;
      await storage.removeMany(all);
      // Not before, or `read` would take them for new ones.
      for (const key of all) records.delete(key);
    },
  };
}
