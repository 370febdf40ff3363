import { useDeferredValue, useMemo, useState } from "react";
import type { PhrasePair } from "#/content/phrasePairs";
import { useListPhraseSearch } from "../useListPhraseSearch";

/** Phrases with some wording in the user's language that holds the text, in any case. */
function filterPhrases(phrases: PhrasePair[], query: string): PhrasePair[] {
  const wanted = query.trim().toLowerCase();
  if (!wanted) return phrases;
  return phrases.filter(({ sourceTranslation }) =>
    sourceTranslation.variants.some(({ text }) => text?.toLowerCase().includes(wanted)),
  );
}

/** The search over a list of phrases: in the list itself, and beside it in the whole library. */
export function useInListSearch(phrases: PhrasePair[]) {
  const [searchQuery, setSearchQuery] = useState("");
  const [isSearchActive, setIsSearchActive] = useState(false);
  const [hasSearched, setHasSearched] = useState(false);
  if (isSearchActive && !hasSearched) setHasSearched(true);
  // A list of thousands follows the text a moment later, so that each letter shows at once.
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
