import { createContext, useContext } from "react";
import type { SharedValue } from "react-native-reanimated";

/** What a scroller lets the things inside it know and do. */
export interface LibraryDragScroll {
  offset: SharedValue<number>;
  /** By it the sections' headers stick below what is to be seen of the reveal header. */
  stickyScrollY: SharedValue<number>;
  visibleHeaderHeight: SharedValue<number>;
  /** How far the search pill has moved since the search was opened. */
  getSearchExitOffset: () => number;
  stopScrolling: () => void;
  /** Keeps in mind how much of the reveal header the open search leaves, then goes on. */
  captureSearchInset: (panelBottom: number, goOn: () => void) => void;
  /** While something is dragged a finger doesn't scroll. */
  begin: () => void;
  end: () => void;
  /** On the UI thread, once in each frame of a drag: scrolls on when it is held at an edge. */
  scrollAtPointer: (pageY: number) => void;
}

export const LibraryDragScrollContext = createContext<LibraryDragScroll | undefined>(undefined);

export function useLibraryDragScroll(): LibraryDragScroll | undefined {
  return useContext(LibraryDragScrollContext);
}
