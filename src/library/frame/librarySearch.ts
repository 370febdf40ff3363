import { createContext, useContext } from "react";
import type { SearchPresentation } from "#/design/expandingSearch/searchOrigin";

export const LibrarySearchContext = createContext<SearchPresentation | undefined>(undefined);

/** How far the library has turned into its search. */
export function useLibrarySearch(): SearchPresentation | undefined {
  return useContext(LibrarySearchContext);
}
