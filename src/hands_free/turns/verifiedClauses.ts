import type { Culture } from "#/services/records";
import { canTranslate, type LanguageSide } from "./languageSides";
import {
  appendHandsFreeSourceSegmentPunctuation,
  handsFreeSegmentTextsMatchVerifiedPhrase,
  normalizeHandsFreeExactPhraseLookupText,
} from "./textPieces";
import { joinTexts, type TurnPart } from "./turns";

export interface Translating {
  /** Gives the verified translation of exactly this text, or undefined if there is none. */
  findVerified(text: string, from: Culture, into: Culture): Promise<string | undefined>;
  /** `isClause`: analytics already count the whole text. */
  translate(
    text: string,
    from: string,
    into: string,
    isClause?: boolean,
  ): Promise<string | undefined>;
}

export interface Wording {
  from: LanguageSide;
  into: LanguageSide;
  /** The hub's codes of the two languages. */
  cultures: { from: Culture; into: Culture };
}

const marked = { verified: true, highlightedVerified: true };
const plain = { verified: false, highlightedVerified: false };

/** Marks the clauses whose translation is the verified one, word by word. Changes no text. */
export async function verifyTurnSegments(
  part: TurnPart,
  { cultures }: Wording,
  { findVerified }: Translating,
): Promise<TurnPart> {
  const { sourceSegments, translatedSegments } = part;
  const looks = await Promise.all(
    sourceSegments.map(async ({ text }, at) => {
      const translated = translatedSegments[at]?.text;
      if (!translated) return plain;
      const verified = await findVerified(text, cultures.from, cultures.into);
      const isSame = verified && handsFreeSegmentTextsMatchVerifiedPhrase(translated, verified);
      return isSame ? marked : plain;
    }),
  );
  return {
    ...part,
    sourceSegments: sourceSegments.map((segment, at) => ({ ...segment, ...looks[at] })),
    translatedSegments: translatedSegments.map((segment, at) => ({ ...segment, ...looks[at] })),
  };
}

/**
 * Replaces a clause's translation by the verified phrase, if there is one. The other clauses keep the hub's translation
 * if it has the same clauses, and are translated one by one if not. Without a verified clause, or if a clause can't be
 * translated, the hub's translation of the whole stays.
 */
export async function resolveTurnClauses(
  part: TurnPart,
  { cultures, from, into }: Wording,
  { findVerified, translate }: Translating,
): Promise<TurnPart> {
  const { backendTurnId, sourceSegments, translatedSegments } = part;
  const found = await Promise.all(
    sourceSegments.map(({ text }) => {
      const lookup = normalizeHandsFreeExactPhraseLookupText(text);
      return lookup ? findVerified(lookup, cultures.from, cultures.into) : undefined;
    }),
  );
  if (!found.some(Boolean)) return part;

  const isAligned = sourceSegments.length === translatedSegments.length;
  const translations = await Promise.all(
    sourceSegments.map(async ({ text }, at) => {
      const known = isAligned && !found[at] ? translatedSegments[at]?.text : undefined;
      if (known) return known;
      const [source, target] = [from.translationLanguageCode, into.translationLanguageCode];
      const translated = found[at] ?? (await translate(text, source, target, true));
      return appendHandsFreeSourceSegmentPunctuation(text, translated ?? "");
    }),
  );
  if (!translations.every(Boolean)) return part;
  return {
    ...part,
    translatedText: joinTexts(translations),
    sourceSegments: sourceSegments.map((segment, at) => ({
      ...segment,
      ...(found[at] ? marked : plain),
    })),
    translatedSegments: translations.map((text, at) => ({
      ...(found[at] ? marked : plain),
      backendTurnId,
      id: `${backendTurnId}-target-final-${at}`,
      text,
    })),
  };
}

interface TextTranslation {
  text: string;
  verified: boolean;
}

/** Asks for a verified phrase and a machine translation at once. The verified phrase wins. */
export async function translateText(
  text: string,
  from: LanguageSide,
  into: LanguageSide,
  { findVerified, translate }: Translating,
): Promise<TextTranslation | undefined> {
  if (!canTranslate({ from, into })) return undefined;
  const translating = translate(text, from.translationLanguageCode, into.translationLanguageCode);
  const verified = await findVerified(text, from.language.languageCode, into.language.languageCode);
  if (verified) return { text: verified, verified: true };
  const translated = (await translating)?.trim();
  return translated ? { text: translated, verified: false } : undefined;
}
