import { useMemo } from "react";
import type { ListPhraseSearch } from "#/content/phrases/phraseListRows";
import { useSearchResults } from "#/discovery/searchEngine/useSearchResults";

/** Matches from the whole library for the text in a list's search field. Undefined for a blank text. */
export function useListPhraseSearch(query: string): ListPhraseSearch | undefined {
  const results = useSearchResults(query);
  return useMemo(
    () =>
      results && {
        phrases: results.phrases,
        isSearching: results.isSearching,
        failed: results.failed,
      },
    [results],
  );
}
