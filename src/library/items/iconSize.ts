import { useMediaQueries } from "#/design/text/useMediaQueries";
import { pageColumn } from "#/design/tokens/sizes";
import { isWebBuild } from "#/platform/target";

/** The side of a tile on a screen of this width. */
export function getIconSize(width: number, small = false): number {
  if (width > 700 && !isWebBuild) return small ? 80 : 100;
  return small ? 50 : 66;
}

/** Room beside the tiles: a scroll bar's in browsers. */
const margin = isWebBuild ? 25 : 5;

interface CardGrid {
  columns: number;
  /** The width of one cell. */
  buttonSize: number;
}

/** Spreads what is left over evenly over the columns. */
export function getCardGrid(width: number): CardGrid {
  const available = width - margin;
  // The same width as the tiles themselves go by.
  const cell = getIconSize(width) + 30;
  const columns = Math.max(1, Math.floor(available / cell));
  return { columns, buttonSize: Math.floor(cell + (available - columns * cell) / columns) };
}

/** The grid of cards in the library's column. */
export function useCardGrid(): CardGrid {
  const { width } = useMediaQueries();
  return getCardGrid(Math.min(width, pageColumn.maxWidth));
}
