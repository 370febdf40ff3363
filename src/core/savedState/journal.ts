import type { KeyValueStorage } from "#/platform/storage/types";
import type { SavedTexts } from "./savedTexts";
import { parseText } from "./storedRecord";

/**
 * What a run of the app has left to do: put down when the app may end, and taken up by the next start or another tab.
 * Each item has a record of its own, which goes when it is done: so it is done once, whoever does it.
 */
export function createJournal<Item extends object>(
  storage: KeyValueStorage,
  start: string,
  longestItem = Infinity,
) {
  const keys = new WeakMap<Item, string>();
  /** Every record that this page has read or written, and whether it was seen on the device. */
  const records = new Map<string, boolean>();
  let lastTime = 0;

  function keyOf(item: Item): string {
    // Sorts behind all earlier ones.
    lastTime = Math.max(lastTime + 1, Date.now());
    const key = keys.get(item) ?? `${start}${lastTime}.${Math.random()}`;
    keys.set(item, key);
    return key;
  }

  return {
    read(texts: SavedTexts): Item[] {
      const found = Object.keys(texts).filter((key) => key.startsWith(start));
      return found.sort().flatMap((key) => {
        records.set(key, true);
        const item = parseText(texts[key]) as Item | Item[] | undefined;
        // Earlier versions put down several in one.
        if (!item || Array.isArray(item)) return item ?? [];
        keys.set(item, key);
        return item;
      });
    },
    async write(items: Item[]): Promise<void> {
      const texts: SavedTexts = {};
      for (const item of items) {
        const text = JSON.stringify(item);
        if (text.length < longestItem && !records.get(keyOf(item))) texts[keyOf(item)] = text;
      }
      const written = Object.keys(texts);
      if (written.length === 0) return;
      for (const key of written) records.set(key, false);
      // What a full browser refuses waits beside the rest. A full phone keeps nothing.
      await storage.setManyBeforeEnd(texts).catch(() => {});
      const found = await storage.getStarting(start);
      for (const key of written) if (key in found) records.set(key, true);
    },
    /** The record, if there is one, that has to go in the same step in which the item is done. */
    recordOf: (item: Item) => keys.get(item),
    /** Whether another tab has done it, given all that is put down now. */
    isDone(item: Item, texts: SavedTexts): boolean {
      const key = keys.get(item) ?? "";
      return records.get(key) === true && !(key in texts);
    },
    /** When nothing is left to do. */
    async clear(): Promise<void> {
      const all = [...records.keys()];
      records.clear();
      if (all.length > 0) await storage.removeMany(all);
    },
  };
}
