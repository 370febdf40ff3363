import { createContext, useContext } from "react";
import {
  type LibraryDisplayMode,
  selectLibraryDisplayMode,
} from "#/discovery/personalizationSection";
import { useAppSelector } from "#/state/storeAccess";

/** The mode in which the library is drawn. Undefined outside of it. */
export const LibraryDisplayModeContext = createContext<LibraryDisplayMode | undefined>(undefined);

/** The mode in which the library is drawn. It follows the setting once the library has faded out. */
export function useLibraryDisplayMode(): LibraryDisplayMode {
  const stored = useAppSelector(selectLibraryDisplayMode);
  return useContext(LibraryDisplayModeContext) ?? stored;
}
