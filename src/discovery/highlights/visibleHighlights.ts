import { createSelector } from "@reduxjs/toolkit";
import type { RootState } from "#/state/RootState";
import type { ContentHighlight } from "#/services/records";
import { selectNormalizedContentGroups } from "#/texts/contentGroupsSection";
import { isSourceLabelVisible, selectEffectivePackageKeys } from "#/texts/packagesInForce";
import { selectTranslations, type TranslationsState } from "#/texts/translationsSection";
import { selectContentHighlightsRaw } from "../contentHighlightSection";

export const selectContentHighlightPackageMembershipById = (state: RootState) =>
  state.contentHighlight.packageMembershipById;

/** The phrases that belong to the active packages, in any language. */
function findVisiblePhrases(
  wanted: ReadonlySet<number>,
  translations: TranslationsState,
  packageKeys: readonly string[],
): Set<number> {
  const visible = new Set<number>();
  if (wanted.size === 0) return visible;
  for (const phrases of Object.values(translations))
    for (const phrase of phrases)
      if (wanted.has(phrase.id) && isSourceLabelVisible(phrase, packageKeys))
        visible.add(phrase.id);
  return visible;
}

const phraseIdsOf = ({ phrases }: ContentHighlight) =>
  (phrases ?? []).map(({ labelId }) => labelId);

const isSameList = (a: unknown, b: unknown) =>
  Array.isArray(a) &&
  Array.isArray(b) &&
  a.length === b.length &&
  a.every((entry, index) => entry === b[index]);

/** The stored highlights whose content is visible. */
export const selectContentHighlights = createSelector(
  [
    selectContentHighlightsRaw,
    selectContentHighlightPackageMembershipById,
    selectEffectivePackageKeys,
    selectNormalizedContentGroups,
    selectTranslations,
  ],
  (highlights, membership, packageKeys, groups, translations): ContentHighlight[] => {
    const announced = new Set(highlights.flatMap(phraseIdsOf));
    const visiblePhrases = findVisiblePhrases(announced, translations, packageKeys);
    return highlights.filter((highlight) => {
      const packages = membership[highlight.id];
      if (packages?.length && !packages.some((key) => packageKeys.includes(key))) return false;
      if (highlight.contentType === "ContentGroup")
        return !!highlight.contentGroup && highlight.contentGroup.id in groups;
      if (highlight.contentType === "Phrases")
        return phraseIdsOf(highlight).some((id) => visiblePhrases.has(id));
      return true;
    });
  },
  // Other phrases may have been loaded meanwhile.
  { memoizeOptions: { resultEqualityCheck: isSameList } },
);

export const newestFirst = (highlights: readonly ContentHighlight[]): ContentHighlight[] =>
  [...highlights].sort((a, b) => Date.parse(b.publishDate) - Date.parse(a.publishDate));

const hasCard = ({ contentType, contentGroup }: ContentHighlight): boolean =>
  contentType === "ContentGroup"
    ? contentGroup?.type !== "Module"
    : contentType === "Language" || contentType === "Phrases";

/** The two newest highlights, which have a card of their own. */
export const selectLatestContentHighlights = createSelector(
  [selectContentHighlights],
  (highlights) => newestFirst(highlights.filter(hasCard)).slice(0, 2),
);
