/*
 * Defines the sample languages as compact records, where one string of letters switches the
 * capabilities on. Names and phrase counts are left out because languageIn computes them for the
 * culture of the request.
 */
import type { Culture, Language, LanguageDialect } from "../../src/services/records";

/** Names and the number of phrases are added when a language is sent. */
export type LanguageRecord = Omit<Language, "name" | "nativeName"> &
  Partial<Pick<Language, "name" | "nativeName">>;

/** V verified phrases, T transcription, S machine voice, M machine translation, Q smart search. */
function language(
  id: number,
  languageCode: Culture,
  letters: string,
  dialects: LanguageDialect[],
  more: Partial<LanguageRecord> = {},
): LanguageRecord {
  // The order of the letters doesn't matter, but they must be capitals. "VM" for "my-MM" gives
  // verified phrases and machine translation with the code "my"; without M the code is left out.
  // Fields in more come last and replace whole values, so capabilities given there wouldn't be
  // merged.
  return {
    id,
    languageCode,
    localized: false,
    hasGender: false,
    ...(letters.includes("M") && { machineTranslationLanguageCode: languageCode.split("-")[0] }),
    capabilities: {
      verifiedPhrases: letters.includes("V"),
      transcription: letters.includes("T"),
      machineVoice: letters.includes("S"),
      machineTranslation: letters.includes("M"),
      smartSearch: letters.includes("Q"),
    },
    dialects,
    ...more,
  };
}

/**
 * Both kinds of support are on unless switched off, as for "es-MX".
 */
function dialect(
  cultureCode: Culture,
  isDefault: boolean,
  hasTranscriptionSupport = true,
  hasMachineVoiceSupport = true,
): LanguageDialect {
  return { cultureCode, isDefault, hasTranscriptionSupport, hasMachineVoiceSupport };
}

/**
 * The default dialect need not come first: for Arabic it is the second entry. Some languages have
 * no dialects.
 */
export const languages: LanguageRecord[] = [
  language(1, "en-US", "VTSMQ", [dialect("en-US", true)], { localized: true }),
  language(2, "es-ES", "VTSMQ", [dialect("es-ES", true), dialect("es-MX", false, false, false)], {
    localized: true,
    hasGender: true,
  }),
  language(3, "so-SO", "V", []),
  language(4, "de-DE", "VTSM", [dialect("de-DE", true)], { localized: true }),
  language(5, "fr-FR", "VTSMQ", [dialect("fr-FR", true)], { localized: true }),
  language(6, "sv-SE", "VTSM", [dialect("sv-SE", true)]),
  language(7, "ar-SA", "VTSM", [dialect("ar-EG", false), dialect("ar-SA", true)], {
    hasGender: true,
  }),
  language(8, "pl-PL", "SM", [dialect("pl-PL", true, false)]),
  language(9, "pt-PT", "VTSM", [dialect("pt-PT", true), dialect("pt-BR", false)]),
  language(10, "my-MM", "VM", []),
  language(11, "fa-AF", "V", [], { baseLanguageName: "fa" }),
];
