import { createContext, useContext } from "react";
import type { SharedValue } from "react-native-reanimated";

/** The scroll view's functions for the views inside it. */
export interface LibraryDragScroll {
  offset: SharedValue<number>;
  /** The scroll offset for the sections' headers, which stick below the visible part of the reveal header. */
  stickyScrollY: SharedValue<number>;
  visibleHeaderHeight: SharedValue<number>;
  /** How far the search pill has moved since the search was opened. */
  getSearchExitOffset: () => number;
  stopScrolling: () => void;
  /** Notes how much of the reveal header stays visible over the open search, then calls `goOn`. */
  captureSearchInset: (panelBottom: number, goOn: () => void) => void;
  /** Begins a drag, during which a finger doesn't scroll. */
  begin: () => void;
  end: () => void;
  /** On the UI thread, once in each frame of a drag: scrolls on when it is held at an edge. */
  scrollAtPointer: (pageY: number) => void;
}

export const LibraryDragScrollContext = createContext<LibraryDragScroll | undefined>(undefined);

export function useLibraryDragScroll(): LibraryDragScroll | undefined {
  return useContext(LibraryDragScrollContext);
}
