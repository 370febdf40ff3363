interface PlaylistFooterLayout {
  gap: number;
  /** Inside each pill, on either side. */
  paddingHorizontal: number;
}

export const defaultPillPadding = 24;
const LEAST_PADDING = 12;
const WIDEST_GAP = 8;
const LEAST_GAP = 4;
/** As much of a cut pill must show, and as much must be hidden, for people to see that the strip goes on. */
const SLICE = 16;

const sum = (widths: readonly number[]) => widths.reduce((total, width) => total + width, 0);

/** Squeezes the first two pills until the third shows. Widths are those with the default padding. */
function getCompactLayout(
  widths: readonly number[],
  stripWidth: number,
  leftInset: number,
): PlaylistFooterLayout {
  if (widths.length < 3 || stripWidth <= 0)
    return { gap: WIDEST_GAP, paddingHorizontal: defaultPillPadding };
  const firstTwo = sum(widths.slice(0, 2));
  const room = Math.floor((stripWidth - leftInset - firstTwo - SLICE) / 2);
  const gap = Math.min(WIDEST_GAP, Math.max(LEAST_GAP, room));
  const overflow = Math.max(0, leftInset + firstTwo + 2 * gap + SLICE - stripWidth);
  const paddingHorizontal = defaultPillPadding - Math.ceil(overflow / 4);
  if (paddingHorizontal >= LEAST_PADDING) return { gap, paddingHorizontal };
  // The third can't show: then the second is cut.
  const leastEnd = leftInset + firstTwo - 4 * (defaultPillPadding - LEAST_PADDING) + LEAST_GAP;
  const missing = Math.max(0, stripWidth + SLICE - leastEnd);
  return { gap: LEAST_GAP, paddingHorizontal: LEAST_PADDING + Math.ceil(missing / 4) };
}

/** Where not all pills fit, one is visibly cut by the right edge. */
export function getPlaylistFooterLayout(
  widths: readonly number[],
  stripWidth: number,
  leftInset: number,
): PlaylistFooterLayout {
  const layout = getCompactLayout(widths, stripWidth, leftInset);
  if (stripWidth <= 0) return layout;
  const pills = widths.map((width) => width + 2 * (layout.paddingHorizontal - defaultPillPadding));
  const gaps = Math.max(0, pills.length - 1) * layout.gap;
  if (leftInset + sum(pills) + gaps <= stripWidth) return layout;

  let start = leftInset;
  let last = 0;
  for (const [index, width] of pills.entries()) {
    const shown = stripWidth - start;
    if (shown >= SLICE && width - shown >= SLICE) return layout;
    if (shown >= SLICE) last = index;
    start += width + layout.gap;
  }
  if (last === 0) return layout;
  const end = leftInset + sum(pills.slice(0, last + 1));
  return { ...layout, gap: Math.max(layout.gap, Math.ceil((stripWidth + SLICE - end) / last)) };
}
