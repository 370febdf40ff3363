import type { Language } from "#/services/records";

export const language = (languageCode: string, more: Partial<Language> = {}): Language => ({
  id: 1,
  languageCode,
  name: languageCode,
  nativeName: languageCode,
  localized: true,
  hasGender: false,
  dialects: [],
  ...more,
  capabilities: {
    verifiedPhrases: true,
    transcription: true,
    machineVoice: true,
    machineTranslation: true,
    smartSearch: true,
    ...more.capabilities,
  },
});
