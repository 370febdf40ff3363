/*
 * Turns stored records into what is sent for one culture: names are translated, the wordings of
 * other cultures are dropped and addresses get the server's origin. The functions return new
 * objects and leave the state as it is. In most of them computed values come before the spread of
 * the record, so a value set in the record wins.
 */
import type {
  ContentGroup,
  ContentHighlight,
  Culture,
  Language,
  PhraseTranslation,
} from "../src/services/records";
import type { HighlightRecord } from "./content/highlights";
import type { LanguageRecord } from "./content/languages";
import { withOrigin } from "./http/origin";
import { marked } from "./markedText";
import type { PhraseRecord, State } from "./state";

const baseOf = (culture: Culture) => culture.toLowerCase().split("-")[0];

/** The culture whose data is sent: the requested one, another one of the same language, or English. */
export function servedCulture(languages: LanguageRecord[], asked: Culture | undefined): Culture {
  // Spelling in capitals or small letters is ignored, but the code is returned as the list has it.
  // "es-MX" isn't a language of its own here, so it gives "es-ES". With several candidates the
  // first in the list wins.
  const codes = languages.map((language) => language.languageCode);
  return (
    codes.find((code) => code.toLowerCase() === asked?.toLowerCase()) ??
    codes.find((code) => asked !== undefined && baseOf(code) === baseOf(asked)) ??
    "en-US"
  );
}

function languageName(code: string, culture: Culture): string {
  // Intl.DisplayNames throws a RangeError for a malformed code, and then the code itself serves as
  // the name.
  try {
    return new Intl.DisplayNames([culture], { type: "language" }).of(code) ?? code;
  } catch {
    return code;
  }
}

/** Dari is a language of its own, not a Persian of Afghanistan. */
const namedCode = (culture: Culture) =>
  culture === "fa-AF" ? culture : (culture.split("-")[0] ?? culture);

export function languageIn(state: State, language: LanguageRecord, culture: Culture): Language {
  const { languageCode, baseLanguageName } = language;
  const code = namedCode(languageCode);
  // The language's own name comes from the short code, while dialects use the full one, so that
  // "es-ES" and "es-MX" get different names. A base name of two or three small letters, such as
  // "fa", is taken as a code and translated; other text is sent unchanged.
  return {
    name: languageName(code, culture),
    nativeName: languageName(code, languageCode),
    numberOfVerifiedPhrases: state.phrases.filter((phrase) => phrase.variants[languageCode]?.length)
      .length,
    ...language,
    ...(baseLanguageName && {
      baseLanguageName: /^[a-z]{2,3}$/.test(baseLanguageName)
        ? languageName(baseLanguageName, culture)
        : baseLanguageName,
    }),
    dialects: language.dialects.map((dialect) => ({
      name: languageName(dialect.cultureCode, culture),
      nativeName: languageName(dialect.cultureCode, dialect.cultureCode),
      ...dialect,
    })),
  };
}

export function phraseIn(phrase: PhraseRecord, culture: Culture): PhraseTranslation {
  // Takes out the maps that cover all cultures, so that rest can't carry them into the answer.
  const { images: _images, variants, instructionVariants, ...rest } = phrase;
  // A plain array counts for all cultures; otherwise only the entry of the requested culture is
  // used.
  const instructions = Array.isArray(instructionVariants)
    ? instructionVariants
    : instructionVariants?.[culture];
  return {
    sensitive: false,
    isEvaluationPhrase: false,
    supportsLiveTranslateReply: false,
    ...rest,
    variants: variants[culture] ?? [],
    ...(instructions && { instructionVariants: instructions }),
  };
}

export function groupIn(group: ContentGroup, culture: Culture, origin: string): ContentGroup {
  const { image, squareImage, secondaryText } = group;
  // An empty or missing optional field is not converted, so no new key appears.
  return {
    ...group,
    displayName: marked(group.displayName, culture),
    ...(secondaryText && { secondaryText: marked(secondaryText, culture) }),
    ...(image && { image: withOrigin(image, origin) }),
    ...(squareImage && { squareImage: withOrigin(squareImage, origin) }),
  };
}

export function highlightIn(
  state: State,
  highlight: HighlightRecord,
  culture: Culture,
  origin: string,
): ContentHighlight {
  const { contentGroup, language, phrases, ...rest } = highlight;
  // If no group has this id, the type below falls back to "Playlist".
  const group = state.contentGroups.find((entry) => entry.id === contentGroup?.id);
  const named = state.languages.find((entry) => entry.id === language?.id);
  // Phrases without a text in this culture are filtered out, so the list can end up empty. A
  // translation set in the record replaces the one looked up and keeps its phrase in the list.
  return {
    ...rest,
    ...(contentGroup && {
      contentGroup: {
        name: marked(group?.displayName ?? "", culture),
        type: group?.type ?? "Playlist",
        ...contentGroup,
        ...(contentGroup.imageUrl && { imageUrl: withOrigin(contentGroup.imageUrl, origin) }),
      },
    }),
    ...(language && {
      language: { name: named ? languageIn(state, named, culture).name : "", ...language },
    }),
    ...(phrases && {
      phrases: phrases
        .map((phrase) => ({
          translation:
            state.phrases.find((entry) => entry.id === phrase.labelId)?.variants[culture]?.[0]
              ?.text ?? "",
          ...phrase,
        }))
        .filter((phrase) => phrase.translation !== ""),
    }),
  };
}
