import { createContext, useContext } from "react";
import type { SearchPresentation } from "#/design/expandingSearch/searchOrigin";

export const LibrarySearchContext = createContext<SearchPresentation | undefined>(undefined);

/** The progress of the animation that opens the library's search. */
export function useLibrarySearch(): SearchPresentation | undefined {
  return useContext(LibrarySearchContext);
}
