/*
 * Turns loosely typed records into the types that the app uses. A reader answers undefined if the
 * field that identifies the record is missing or has the wrong type, and otherwise fills gaps such
 * as absent lists, names or capabilities.
 */
import type { ReadRecord } from "#/services/answerReaders";
import type { AppText, ContentGroup, Language, PhraseTranslation } from "#/services/records";

// The backend's records are checked here, so that screens can rely on all required fields.

export const readAppText: ReadRecord<AppText> = (record) =>
  typeof record.name === "string" && typeof record.text === "string"
    ? (record as AppText)
    : undefined;

/**
 * Spread before the record's own capabilities, so a flag that the record leaves out becomes false
 * and not undefined.
 */
const noCapabilities: Language["capabilities"] = {
  verifiedPhrases: false,
  transcription: false,
  machineVoice: false,
  machineTranslation: false,
  smartSearch: false,
};

/**
 * Anything but an array gives an empty list, and null or primitive entries are dropped, so callers
 * can read properties of what is left.
 */
const listOr = <T>(value: T[] | undefined): T[] =>
  Array.isArray(value) ? value.filter((entry) => typeof entry === "object" && entry !== null) : [];

/**
 * An empty code is rejected too. A record with nothing but the code "sv-SE" gets that code as its
 * name.
 */
export const readLanguage: ReadRecord<Language> = (record) =>
  typeof record.languageCode === "string" && record.languageCode
    ? ({
        ...record,
        name: record.name || record.nativeName || record.languageCode,
        nativeName: record.nativeName ?? "",
        capabilities: { ...noCapabilities, ...record.capabilities },
        dialects: listOr(record.dialects),
      } as Language)
    : undefined;

/** Leaves out invalid entries. */
export const readLanguages = (list: unknown[]): Language[] =>
  listOr(list as Partial<Language>[]).flatMap((record) => readLanguage(record) ?? []);

export const readPhrase: ReadRecord<PhraseTranslation> = (record) =>
  typeof record.id === "number"
    ? ((record.variants ? record : { ...record, variants: [] }) as PhraseTranslation)
    : undefined;

export const readContentGroup: ReadRecord<ContentGroup> = (record) =>
  typeof record.id === "number"
    ? ({
        ...record,
        sections: (record.sections ?? []).map((section) => ({
          ...section,
          childGroupIds: section.childGroupIds ?? [],
          labelIds: section.labelIds ?? [],
        })),
      } as ContentGroup)
    : undefined;
