import type { KeyValueStorage } from "#/platform/storage/types";
import type { SavedTexts } from "./savedTexts";
import { listOrEmpty, parseText } from "./storedRecord";

/** Long lists can be fetched again. */
const LONGEST_ITEM = 100_000;

/** What a run of the app has left to do: put down when the app may end, and taken up by the next start. */
export function createJournal<Item>(storage: KeyValueStorage, start: string) {
  /** All that it is put down under. */
  const keys: string[] = [];
  return {
    read(texts: SavedTexts): Item[] {
      const found = Object.keys(texts).filter((key) => key.startsWith(start));
      keys.push(...found);
      return found.sort().flatMap((key) => listOrEmpty(parseText(texts[key])) as Item[]);
    },
    /** With what is left of the items that were read. */
    async write(items: Item[]): Promise<void> {
      const texts = items.map((item) => JSON.stringify(item));
      const short = texts.filter((text) => text.length < LONGEST_ITEM);
      if (short.length === 0) return;
      const former = Object.fromEntries(keys.map((key) => [key, ""]));
      // Always a new one: another tab may have read the last, and removes it when it has done what that says.
      const own = `${start}${Date.now()}.${Math.random()}`;
      keys.push(own);
      await storage.setManyBeforeEnd({ ...former, [own]: `[${short.join(",")}]` });
    },
    async remove(): Promise<void> {
      if (keys.length > 0) await storage.removeMany(keys.splice(0));
    },
  };
}
