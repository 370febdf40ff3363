import { designSystemSizes } from "#/design/tokens/sizes";

const GUTTER = designSystemSizes.layout.gutter;
export const SQUARE_CARD_GAP = 8;
const SIDE_PADDING = 16;
/** At least so much of the last card is visible, and as much is hidden, to show that the strip scrolls. */
const PREVIEW = 16;
const SMALLEST_HEIGHT = 160;
const LARGEST_HEIGHT = 180;
const LARGEST_WIDTH = 196;

const clamp = (value: number, least: number, most: number) =>
  Math.min(most, Math.max(least, value));
const upToGrid = (length: number) => Math.ceil(length / 4) * 4;

export function getResponsiveCardSize(carouselWidth: number, cardCount: number): number {
  if (carouselWidth <= 0 || cardCount < 3) return LARGEST_HEIGHT;
  const half = (carouselWidth - GUTTER - 2 * PREVIEW) / 2;
  return clamp(Math.floor(half / 4) * 4, SMALLEST_HEIGHT, LARGEST_HEIGHT);
}

/** Square, unless the longest word of the title needs more room. */
export const getCardWidth = (height: number, longestWord: number): number =>
  Math.min(LARGEST_WIDTH, Math.max(height, upToGrid(longestWord + 2 * SIDE_PADDING + 1)));

/** Widens one card if the strip would otherwise seem to end at the edge of the screen. */
export function getWidthsWithEdgePreview(
  widths: readonly number[],
  carouselWidth: number,
): number[] {
  const total =
    GUTTER + widths.reduce((sum, width) => sum + width, 0) + SQUARE_CARD_GAP * (widths.length - 1);
  if (carouselWidth <= 0 || total <= carouselWidth) return [...widths];
  let start = GUTTER;
  let last: { index: number; start: number } | undefined;
  for (const [index, width] of widths.entries()) {
    const visible = carouselWidth - start;
    if (visible >= PREVIEW) {
      if (width - visible >= PREVIEW) return [...widths];
      last = { index, start };
    }
    start += width + SQUARE_CARD_GAP;
  }
  if (!last) return [...widths];
  const widened = upToGrid(carouselWidth - last.start + PREVIEW);
  return widths.map((width, index) => (index === last.index ? Math.max(width, widened) : width));
}

/** The offsets of the cards, at which the strip stops scrolling. */
export function getCardStarts(widths: readonly number[]): number[] {
  let start = 0;
  return widths.map((width) => {
    const here = start;
    start += width + SQUARE_CARD_GAP;
    return here;
  });
}

export const wordsInTitle = (title: string): string[] => title.split(/\s+/).filter(Boolean);
