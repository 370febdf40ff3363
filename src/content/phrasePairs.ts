import type { ContentGroup, PhraseTranslation } from "#/services/records";
import { isSourceLabelVisible } from "#/texts/packagesInForce";

/** A phrase in the user's language beside the same phrase in the patient's. Both always have a variant. */
export interface PhrasePair {
  sourceTranslation: PhraseTranslation;
  targetTranslation?: PhraseTranslation;
}

interface SearchSectionListItem {
  searchSection: {
    section: "current" | "outside";
    empty: boolean;
    loading?: boolean;
    failed?: boolean;
  };
}
interface SearchSurveyListItem {
  searchSurvey: true;
  isLast: boolean;
}
interface AddToListPhrase extends PhrasePair {
  addToList: true;
}
export interface ContentGroupListItem {
  contentGroup: ContentGroup;
}

/** What a phrase list shows in one row. */
export type PhraseListItem =
  | SearchSectionListItem
  | SearchSurveyListItem
  | AddToListPhrase
  | ContentGroupListItem
  | PhrasePair;

type PhrasesByLabelId = Record<number, PhraseTranslation>;

const noPhrases: readonly PhraseTranslation[] = Object.freeze([]);
const everyPackage: readonly string[] = Object.freeze([]);
const foldedLists = new WeakMap<
  readonly PhraseTranslation[],
  WeakMap<readonly string[], PhrasesByLabelId>
>();

/** Folds a stored list once for all that ask for it, and again when other packages come in force. */
export function foldPhrases(
  phrases: readonly PhraseTranslation[] = noPhrases,
  packageKeys = everyPackage,
): PhrasesByLabelId {
  const folded = foldedLists.get(phrases) ?? new WeakMap<readonly string[], PhrasesByLabelId>();
  foldedLists.set(phrases, folded);
  let byLabelId = folded.get(packageKeys);
  if (!byLabelId) {
    byLabelId = {};
    for (const phrase of phrases) {
      const isVisible = packageKeys === everyPackage || isSourceLabelVisible(phrase, packageKeys);
      // Without variants it isn't available in its language.
      if (isVisible && phrase.variants.length > 0) byLabelId[phrase.id] = phrase;
    }
    folded.set(packageKeys, byLabelId);
  }
  return byLabelId;
}

export interface PhrasePairsInput {
  effectivePackageKeys: readonly string[];
  ignorePackageVisibility?: boolean;
  /** Which phrases, in which order. Without it all of them, by id. */
  labelIds?: readonly number[];
  sourceTranslations?: readonly PhraseTranslation[];
  targetTranslations?: readonly PhraseTranslation[];
}

export function buildPhrasePairs({
  effectivePackageKeys,
  ignorePackageVisibility = false,
  labelIds,
  sourceTranslations,
  targetTranslations,
}: PhrasePairsInput): PhrasePair[] {
  const sources = foldPhrases(
    sourceTranslations,
    ignorePackageVisibility ? everyPackage : effectivePackageKeys,
  );
  const targets = foldPhrases(targetTranslations);
  const toPair = (sourceTranslation: PhraseTranslation): PhrasePair => {
    const targetTranslation = targets[sourceTranslation.id];
    return targetTranslation ? { sourceTranslation, targetTranslation } : { sourceTranslation };
  };
  // Keys that are whole numbers stand in ascending order.
  if (!labelIds) return Object.values(sources).map(toPair);
  return [...new Set(labelIds)].flatMap((labelId) => {
    const source = sources[labelId];
    return source ? [toPair(source)] : [];
  });
}
