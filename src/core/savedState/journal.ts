import type { Changes, KeyValueStorage } from "#/platform/storage/types";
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
    const known = keys.get(item);
    if (known) return known;
    // Sorts behind all earlier ones.
    lastTime = Math.max(lastTime + 1, Date.now());
    const key = `${start}${lastTime}.${Math.random()}`;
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
      const added = items.filter((item) => !records.get(keyOf(item)));
      const texts: SavedTexts = Object.fromEntries(
        added
          .map((item) => [keyOf(item), JSON.stringify(item)] as const)
          .filter(([, text]) => text.length < longestItem),
      );
      const written = Object.keys(texts);
      if (written.length === 0) return;
      for (const key of written) records.set(key, false);
      // What a full browser refuses waits beside the rest. A full phone keeps nothing.
      await storage.setManyBeforeEnd(texts).catch(() => {});
      const found = await storage.getStarting(start);
      for (const key of written) if (key in found) records.set(key, true);
    },
    /** Whether another tab has done it, given all that is put down now. */
    isDone: (item: Item, texts: SavedTexts) =>
      records.get(keyOf(item)) === true && !(keyOf(item) in texts),
    /** To be made in the same step in which these are done. */
    removalOf(items: Item[]): Changes {
      const keysLeft = items.map(keyOf).filter((key) => records.has(key));
      return Object.fromEntries(keysLeft.map((key) => [key, null]));
    },
    /** When nothing is left to do. */
    async clear(): Promise<void> {
      const all = [...records.keys()];
      records.clear();
      if (all.length > 0) await storage.removeMany(all);
    },
  };
}
