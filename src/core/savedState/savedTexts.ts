import { storage } from "#/platform/storage";
import { LATE_KEYS, PERSIST_KEY } from "./savedSections";

export type SavedTexts = Record<string, string>;

let texts: Promise<SavedTexts> | undefined = storage.getStarting(PERSIST_KEY, LATE_KEYS);
texts.catch(() => {
  // Whoever takes them reads one by one then.
});

/** What was asked for when this module was read: before most of the code, so that it is there when that is. */
export function takeSavedTexts(): Promise<SavedTexts> | undefined {
  const taken = texts;
  texts = undefined;
  return taken;
}

/** Nothing when the texts don't cover all of the keys. */
export function findTexts(texts: SavedTexts | undefined, keys: string[]) {
  if (!texts || keys.some((key) => LATE_KEYS.some((late) => key.startsWith(late))))
    return undefined;
  return Object.fromEntries(keys.map((key) => [key, texts[key] ?? null]));
}
