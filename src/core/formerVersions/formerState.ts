import type { Changes, KeyValueStorage } from "#/platform/storage/types";
import {
  PERSIST_KEY,
  readSection,
  recordKey,
  type SavedSection,
  VERSION,
} from "../savedState/savedSections";
import type { SavedTexts } from "../savedState/savedTexts";
import { parseText, recordOrEmpty, type StoredRecord } from "../savedState/storedRecord";

const parse = (text: unknown) => (typeof text === "string" ? parseText(text) : text);

/** Every section, either as it is or as a text of its own, with the version of all. */
function readFormerState(text: string): { state: StoredRecord; version: number } {
  const parts = Object.entries(recordOrEmpty(parse(text))).map(([key, part]) => [key, parse(part)]);
  const { _persist, version, ...state } = Object.fromEntries(parts) as StoredRecord;
  return { state, version: Number(recordOrEmpty(_persist).version ?? version) || 1 };
}

/**
 * Earlier versions saved the whole state as one record. Its sections become records of their own, unless they are
 * already, and it goes in the same step. Gives what is saved then, also where the device has no room for it. Each
 * section is brought up to date where it is read.
 */
export async function takeOverFormerState(
  storage: KeyValueStorage,
  sections: SavedSection[],
): Promise<SavedTexts> {
  let texts: SavedTexts | undefined;
  const decide = ({ [PERSIST_KEY]: former = "", ...own }: SavedTexts): Changes => {
    texts = own;
    const { state, version } = readFormerState(former);
    if (version > VERSION) return {};
    const parts = sections.map((section) => [recordKey(section), readSection(state, section)]);
    const split = [...parts, [`${PERSIST_KEY}/sessionLogging`, state.sessionLogging]]
      .filter(([key, part]) => part !== undefined && !(String(key) in own))
      .map(([key, part]) => [key, JSON.stringify({ version, state: part })]);
    const added = Object.fromEntries(split) as SavedTexts;
    texts = { ...own, ...added };
    return { ...added, [PERSIST_KEY]: null };
  };
  await storage.update([PERSIST_KEY], decide).catch((error: unknown) => {
    // Else it stays, and a later start takes it over.
    if (!texts) throw error;
  });
  return texts ?? {};
}
