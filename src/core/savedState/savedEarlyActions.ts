import type { UnknownAction } from "@reduxjs/toolkit";
import type { KeyValueStorage } from "#/platform/storage/types";
import { PERSIST_KEY } from "./savedSections";
import type { SavedTexts } from "./savedTexts";

const EARLY = `${PERSIST_KEY}/earlyActions/`;
/** Long lists can be fetched again. */
const LONGEST_ACTION = 100_000;

/**
 * What was done before the saved state came, in case the app ends earlier still. The next start does it again on what
 * is saved.
 */
export function createEarlyRecords(storage: KeyValueStorage) {
  const own = `${EARLY}${Date.now()}`;
  const written = new Set<string>();
  return {
    /** What former runs did that never saw their saved state. */
    async read(savedTexts?: Promise<SavedTexts>): Promise<UnknownAction[]> {
      const texts = await (savedTexts ?? storage.getStarting(EARLY));
      const former = Object.keys(texts).filter((key) => key.startsWith(EARLY) && key !== own);
      for (const key of former) written.add(key);
      return (
        former
          .sort()
          .flatMap((key) => JSON.parse(texts[key]!) as UnknownAction[])
          // Whoever asked for something then gets no answer any more.
          .filter(({ type }) => !type.includes("/fetch"))
      );
    },
    async write(actions: UnknownAction[]): Promise<void> {
      const texts = actions.map((action) => JSON.stringify(action));
      const short = texts.filter((text) => text.length < LONGEST_ACTION);
      if (short.length === 0) return;
      written.add(own);
      await storage.setManyBeforeEnd({ [own]: `[${short.join(",")}]` });
    },
    async remove(): Promise<void> {
      if (written.size > 0) await storage.removeMany([...written]);
    },
  };
}
