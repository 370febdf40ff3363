import { createContext, useContext } from "react";
import type { SharedValue } from "react-native-reanimated";

/** How far a screen has turned into its search. */
export interface SearchPresentation {
  /** 0 closed, 1 open. */
  progress: SharedValue<number>;
  /** Open, or on its way. */
  active: boolean;
  transitioning: boolean;
  /** Room to add below the content while it is moved up. */
  extraViewportHeight: number;
}

export const LibrarySearchContext = createContext<SearchPresentation | undefined>(undefined);

export function useLibrarySearch(): SearchPresentation | undefined {
  return useContext(LibrarySearchContext);
}

/** Where a search was asked for: it grows out of the pill's place. */
export interface SearchOrigin {
  /** In the window. */
  pill: { x: number; y: number; width: number; height: number };
  /** The lower edge of what holds the pill. */
  panelBottom: number;
  /** How far the pill has moved since. */
  getExitOffset?: () => number;
}
