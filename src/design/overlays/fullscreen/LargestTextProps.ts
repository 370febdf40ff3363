export interface LargestTextProps {
  text: string;
  language?: string;
  /** Font size before any shrinking. */
  startSize: number;
  /** Share of the start size below which the text scrolls instead. */
  smallestFit: number;
  columnWidth: number;
  availableHeight: number;
}

/** Room that the widest piece leaves free, since measured widths are not exact. */
export const SPARE_WIDTH = 4;
