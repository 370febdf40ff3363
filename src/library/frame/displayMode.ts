import { createContext, useContext } from "react";
import {
  type LibraryDisplayMode,
  selectLibraryDisplayMode,
} from "#/discovery/personalizationSection";
import { useAppSelector } from "#/state/storeAccess";

/** How the library is drawn at this moment; empty outside it. */
export const LibraryDisplayModeContext = createContext<LibraryDisplayMode | undefined>(undefined);

/** What the views inside the library go by: it changes with the library's fade, not with the setting. */
export function useLibraryDisplayMode(): LibraryDisplayMode {
  const stored = useAppSelector(selectLibraryDisplayMode);
  return useContext(LibraryDisplayModeContext) ?? stored;
}
