import { useDeferredValue, useMemo, useState } from "react";
import type { PhrasePair } from "#/content/phrasePairs";
import { useListPhraseSearch } from "../useListPhraseSearch";

/** The phrases that contain the text in the user's language, in upper or lower case. */
function filterPhrases(phrases: PhrasePair[], query: string): PhrasePair[] {
  const wanted = query.trim().toLowerCase();
  if (!wanted) return phrases;
  return phrases.filter(({ sourceTranslation }) =>
    sourceTranslation.variants.some(({ text }) => text?.toLowerCase().includes(wanted)),
  );
}

/** Searches a list of phrases, and the whole library as well. */
export function useInListSearch(phrases: PhrasePair[]) {
  const [searchQuery, setSearchQuery] = useState("");
  const [isSearchActive, setIsSearchActive] = useState(false);
  const [hasSearched, setHasSearched] = useState(false);
  if (isSearchActive && !hasSearched) setHasSearched(true);
  // Deferred, so that typing isn't delayed by a list of thousands.
  const listedQuery = useDeferredValue(searchQuery);
  const searchResults = useListPhraseSearch(listedQuery);
  const shownPhrases = useMemo(
    () => (isSearchActive ? filterPhrases(phrases, listedQuery) : phrases),
    [isSearchActive, phrases, listedQuery],
  );
  return {
    shownPhrases,
    /** For the list. */
    searchResults,
    isSearchActive,
    /** For the header over it. */
    headerProps: {
      searchQuery,
      setSearchQuery,
      isSearchActive,
      hasSearched,
      onSearchStateChange: setIsSearchActive,
    },
    /** For analytics. Undefined for a blank text. */
    loggedQuery: listedQuery.trim() || undefined,
  };
}
