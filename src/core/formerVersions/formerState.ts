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

/** Parses the whole state of an earlier version. Some versions wrote each section as a text within it. */
function readFormerState(text: string): { state: StoredRecord; version: number } {
  const parts = Object.entries(recordOrEmpty(parse(text))).map(([key, part]) => [key, parse(part)]);
  const { _persist, version, ...state } = Object.fromEntries(parts) as StoredRecord;
  return { state, version: Number(recordOrEmpty(_persist).version ?? version) || 1 };
}

/**
 * Splits the state of an earlier version, which was saved as one record, into a record for each section. Sections that
 * have one already keep it. Gives all saved texts, also if the device has no room to write them. Migrations follow
 * later, when each section is read.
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
    // The former record stays, and a later start tries again.
    if (!texts) throw error;
  });
  return texts ?? {};
}
