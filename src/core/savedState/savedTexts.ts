import { storage } from "#/platform/storage";
import type { KeyValueStorage } from "#/platform/storage/types";
import { PERSIST_KEY, PHRASES } from "./savedSections";

export type SavedTexts = Record<string, string>;

/** Begins the keys of the phrases, which are read after the first screen. */
export const LATE = `${PHRASES}/`;

export const askForTexts = (from: KeyValueStorage) => from.getStarting(PERSIST_KEY, [LATE]);

let texts: Promise<SavedTexts> | undefined = askForTexts(storage);
texts.catch(() => {
  // `readSavedTexts` asks again.
});

/** The saved texts. They are asked for when this module loads, so that they arrive while the rest of the code does. */
export function takeSavedTexts(): Promise<SavedTexts> | undefined {
  const taken = texts;
  texts = undefined;
  return taken;
}
