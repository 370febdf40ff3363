import type { ReadRecord } from "#/services/answerReaders";
import type { AppText, ContentGroup, Language, PhraseTranslation } from "#/services/records";

// Answers are checked here, once: screens trust every field that a record must have.

export const readAppText: ReadRecord<AppText> = (record) =>
  typeof record.name === "string" && typeof record.text === "string"
    ? (record as AppText)
    : undefined;

const noCapabilities: Language["capabilities"] = {
  verifiedPhrases: false,
  transcription: false,
  machineVoice: false,
  machineTranslation: false,
  smartSearch: false,
};

export const readLanguage: ReadRecord<Language> = (record) =>
  typeof record.languageCode === "string" && record.languageCode
    ? ({
        ...record,
        name: record.name ?? "",
        nativeName: record.nativeName ?? "",
        capabilities: { ...noCapabilities, ...record.capabilities },
        dialects: record.dialects ?? [],
      } as Language)
    : undefined;

export const readPhrase: ReadRecord<PhraseTranslation> = (record) =>
  typeof record.id === "number"
    ? ({ ...record, variants: record.variants ?? [] } as PhraseTranslation)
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
