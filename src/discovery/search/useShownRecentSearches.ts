/*
 * Looks up the stored pairs of type and id in the current content, so the entries show its present
 * state, and does so again only when the pairs, the groups or the phrases change.
 */
import { useMemo } from "react";
import type { PhraseListItem, PhrasePair } from "#/content/phrasePairs";
import { selectRecentSearches } from "#/state/settingsSection";
import { useAppSelector } from "#/state/storeAccess";
import { selectNormalizedContentGroups } from "#/texts/contentGroupsSection";

/** The items that were opened from search results, newest first, without removed ones. */
export function useShownRecentSearches(phrases: readonly PhrasePair[]): PhraseListItem[] {
  const recentSearches = useAppSelector(selectRecentSearches);
  const groups = useAppSelector(selectNormalizedContentGroups);
  return useMemo(
    () =>
      (recentSearches ?? []).flatMap(({ type, id }): PhraseListItem[] => {
        // Gives an empty list for a removed phrase, which `flatMap` leaves out.
        if (type === "phrase")
          return phrases.filter(({ sourceTranslation }) => sourceTranslation.id === id);
        const contentGroup = groups[id];
        return contentGroup ? [{ contentGroup }] : [];
      }),
    [recentSearches, groups, phrases],
  );
}
