import type { Changes, KeyValueStorage } from "#/platform/storage/types";
import type { SavedTexts } from "./savedTexts";
import { isRecord, parseText } from "./storedRecord";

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
  /** Every record that this page knows of, and whether the device certainly has had it. */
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
    /** What this page doesn't know of yet. */
    read(texts: SavedTexts): Item[] {
      const found = Object.keys(texts).filter((key) => key.startsWith(start) && !records.has(key));
      return found.sort().flatMap((key) => {
        records.set(key, true);
        // The clock may have been put back.
        lastTime = Math.max(lastTime, Number.parseInt(key.slice(start.length)) || 0);
        const item = parseText(texts[key]);
        if (!isRecord(item)) return [];
        keys.set(item as Item, key);
        return [item as Item];
      });
    },
    /** As they were done, as far as is known. */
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
      // What a full browser refuses waits beside the rest. A full phone keeps nothing.
      storage.setManyBeforeEnd(texts).catch(() => {});
      // Asked for at once, or another tab could have done it already.
      const kept = await storage.getStarting(start).catch((): SavedTexts => ({}));
      // Some may have been done and cleared meanwhile.
      for (const key of written.filter((one) => records.has(one)))
        if (key in kept) records.set(key, true);
        else records.delete(key);
    },
    /** Whether another tab has done it, given all that is put down now. */
    isDone: (item: Item, texts: SavedTexts) =>
      records.get(keyOf(item)) === true && !(keyOf(item) in texts),
    /** To be made in the same step in which all but these are done. */
    removalExcept(left: Item[]): Changes {
      const keysLeft = new Set(left.map(keyOf));
      const done = [...records.keys()].filter((key) => !keysLeft.has(key));
      return Object.fromEntries(done.map((key) => [key, null]));
    },
    /** When nothing is left to do. */
    async clear(): Promise<void> {
      const all = [...records.keys()];
      if (all.length === 0) return;
      await storage.removeMany(all);
      // Until now somebody could still have read them as new.
      for (const key of all) records.delete(key);
    },
  };
}
