import { useMemo } from "react";
import type { ListPhraseSearch } from "#/content/phrases/phraseListRows";
import { useSearchResults } from "#/discovery/searchEngine/useSearchResults";

/** What the whole library has for the text typed over a list. Nothing for a blank text. */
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
