import { storage } from "#/platform/storage";
import type { KeyValueStorage } from "#/platform/storage/types";
import { PERSIST_KEY, PHRASES } from "./savedSections";

export type SavedTexts = Record<string, string>;

/** The phrases: not needed for the first screen. */
export const LATE = `${PHRASES}/`;

export const askForTexts = (from: KeyValueStorage) => from.getStarting(PERSIST_KEY, [LATE]);

let texts: Promise<SavedTexts> | undefined = askForTexts(storage);
texts.catch(() => {
  // Whoever takes them asks again.
});

/** What was asked for when this module was read: before most of the code, so that it is there when that is. */
export function takeSavedTexts(): Promise<SavedTexts> | undefined {
  const taken = texts;
  texts = undefined;
  return taken;
}
