import { useMemo } from "react";
import type { PhraseListItem, PhrasePair } from "#/content/phrasePairs";
import { selectRecentSearches } from "#/state/settingsSection";
import { useAppSelector } from "#/state/storeAccess";
import { selectNormalizedContentGroups } from "#/texts/contentGroupsSection";

/** What was opened from results, the newest first, as far as it is still there. */
export function useShownRecentSearches(phrases: readonly PhrasePair[]): PhraseListItem[] {
  const recentSearches = useAppSelector(selectRecentSearches);
  const groups = useAppSelector(selectNormalizedContentGroups);
  return useMemo(
    () =>
      (recentSearches ?? []).flatMap(({ type, id }): PhraseListItem[] => {
        if (type === "phrase")
          return phrases.filter(({ sourceTranslation }) => sourceTranslation.id === id);
        const contentGroup = groups[id];
        return contentGroup ? [{ contentGroup }] : [];
      }),
    [recentSearches, groups, phrases],
  );
}
