import { createContext, useContext } from "react";
import {
  type LibraryDisplayMode,
  selectLibraryDisplayMode,
} from "#/discovery/personalizationSection";
import { useAppSelector } from "#/state/storeAccess";

/** How the library is drawn at this moment; empty outside it. */
export const LibraryDisplayModeContext = createContext<LibraryDisplayMode | undefined>(undefined);

/** The mode in which the library is drawn. It follows the setting once the library has faded out. */
export function useLibraryDisplayMode(): LibraryDisplayMode {
  const stored = useAppSelector(selectLibraryDisplayMode);
  return useContext(LibraryDisplayModeContext) ?? stored;
}
