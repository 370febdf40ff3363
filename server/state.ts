import type {
  ContentGroup,
  Culture,
  PlaylistIcon,
  PublicPackage,
  TargetGender,
  TranslationVariant,
} from "../src/services/records";
import type { ServerOptions } from "./ServerOptions";
import { hasOwnAppTexts, readAppTexts } from "./content/appTexts";
import {
  type EntryPoint,
  contentGroups,
  entryPoints,
  icons,
  packages,
} from "./content/contentGroups";
import { extraGroups, extraPhrases } from "./content/extraPhrases";
import { type HighlightRecord, highlightsOf } from "./content/highlights";
import { type LanguageRecord, languages } from "./content/languages";
import {
  type ClinicRecord,
  type OrganizationRecord,
  type SsoDomain,
  clinics,
  customServiceTypes,
  interpreterServices,
  organizations,
  personalOrganization,
  ssoDomains,
} from "./content/organizations";
import { type SamplePhrase, type Wording, painfulPlaces, phrases } from "./content/phrases";
import {
  type LibraryRecord,
  type PlaylistRecord,
  libraryItems,
  playlists,
} from "./content/playlists";
import {
  type Invitation,
  type UserRecord,
  invitations,
  organizationNames,
  users,
} from "./content/users";
import { marked } from "./markedText";

type Instruction = { type: TargetGender; text: string };

export interface PhraseRecord {
  id: number;
  variants: Record<Culture, TranslationVariant[]>;
  /** By culture, or the same for all. */
  instructionVariants?: Record<Culture, Instruction[]> | Instruction[];
  images?: string[];
  replies?: number[];
  packages?: string[];
  sensitive?: boolean;
  isEvaluationPhrase?: boolean;
  supportsLiveTranslateReply?: boolean;
}

/** The culture may come from a request, so only own entries count. */
export function variantsIn(phrase: PhraseRecord, culture: Culture): TranslationVariant[] {
  return Object.hasOwn(phrase.variants, culture) ? (phrase.variants[culture] ?? []) : [];
}

/** All data that requests can change. Lists are sent in this order. */
export interface State {
  languages: LanguageRecord[];
  packages: PublicPackage[];
  phrases: PhraseRecord[];
  contentGroups: ContentGroup[];
  entryPoints: EntryPoint[];
  highlights: HighlightRecord[];
  icons: PlaylistIcon[];
  appTexts: Record<Culture, Record<string, string>>;
  users: UserRecord[];
  organizations: OrganizationRecord[];
  clinics: ClinicRecord[];
  interpreterServices: typeof interpreterServices;
  customServiceTypes: typeof customServiceTypes;
  invitations: Invitation[];
  ssoDomains: SsoDomain[];
  playlists: PlaylistRecord[];
  libraryItems: LibraryRecord[];
  devices: Set<string>;
  /** The last number given to a new record. */
  lastId: number;
}

const genders: Record<string, TargetGender> = { M: "Masculine", F: "Feminine", N: "Neutral" };

function variantsOf(id: number, culture: Culture, wording: Wording): TranslationVariant[] {
  const texts = typeof wording === "string" ? { N: wording } : wording;
  return Object.entries(texts).map(([letter, text]) => ({
    type: genders[letter] ?? "Neutral",
    text,
    soundChecksum: `${culture.split("-")[0]}${id}${letter.toLowerCase()}`,
  }));
}

function phraseRecord({ texts, instructions, ...rest }: SamplePhrase): PhraseRecord {
  return {
    ...rest,
    variants: Object.fromEntries(
      Object.entries(texts).map(([culture, wording]) => [
        culture,
        variantsOf(rest.id, culture, wording),
      ]),
    ),
    ...(instructions && {
      instructionVariants: Object.fromEntries(
        Object.entries(instructions).map(([culture, text]) => [
          culture,
          [{ type: "Neutral" as const, text }],
        ]),
      ),
    }),
  };
}

function phrasesOf(extra: number): PhraseRecord[] {
  const pains = painfulPlaces.map(([english, spanish], i): SamplePhrase => {
    const text = `Do you have pain in your ${english}?`;
    const texts = {
      "en-US": text,
      "es-ES": `¿Le duele ${spanish}?`,
      "de-DE": marked(text, "de-DE"),
      "fr-FR": marked(text, "fr-FR"),
    };
    return { id: 401 + i, texts, ...(i === 0 && { images: ["{origin}/files/images/head.png"] }) };
  });
  const cultures = languages
    .filter((language) => language.capabilities.verifiedPhrases)
    .map((language) => language.languageCode);
  const generated = extraPhrases(extra).map(({ id, text }): SamplePhrase => ({
    id,
    texts: Object.fromEntries(
      cultures.map((culture) => {
        const own = marked(text, culture);
        return [culture, culture === "ar-SA" ? { M: own, F: own } : own];
      }),
    ),
  }));
  return [...phrases, ...pains, ...generated].map(phraseRecord);
}

/** The phrases that every server starts with. */
export const samplePhrases = () => phrasesOf(0);

/** A new copy of the sample content. */
export function sampleState({ extraPhrases: extra = 0, control = false }: ServerOptions): State {
  // Only tests offer the app in languages that merely have marked English.
  const isAppLanguage = ({ localized, languageCode }: LanguageRecord) =>
    localized && (control || hasOwnAppTexts(languageCode));
  const generatedGroups = extraGroups(extra);
  const personal = users
    .map((user) => ({
      id: 100 + Number(user.id.slice(1)),
      name: [user.firstname, user.lastname].filter(Boolean).join(" "),
    }))
    .filter(({ id }) =>
      users.some((user) => user.organizations.some((place) => place.organizationId === id)),
    )
    .map(({ id, name }) =>
      personalOrganization(id, id in organizationNames ? organizationNames[id] : name),
    );
  return structuredClone({
    languages: languages.map((one) => ({ ...one, localized: isAppLanguage(one) })),
    packages,
    phrases: phrasesOf(extra),
    contentGroups: [...contentGroups, ...generatedGroups],
    entryPoints: entryPoints(generatedGroups.slice(0, 1).map((group) => group.id)),
    highlights: highlightsOf(new Date()),
    icons,
    appTexts: readAppTexts(
      languages.filter(isAppLanguage).map((language) => language.languageCode),
    ),
    users,
    organizations: [...organizations, ...personal],
    clinics,
    interpreterServices,
    customServiceTypes,
    invitations,
    ssoDomains,
    playlists,
    libraryItems,
    devices: new Set<string>(),
    lastId: 1000,
  });
}
