import { useScaledFontSize } from "#/design/text/useScaledFontSize";

/** Every playlist row is this high, so that lists needn't measure them. */
const playlistListItemHeight = 96;

export const SUBTITLE_SIZE = 0.8;
/** Three lines of a name and one below must fit. */
export const LARGEST_TEXT = 1.6;

/** The same with a large text size. */
export function usePlaylistListItemHeight(): number {
  const name = useScaledFontSize(1, LARGEST_TEXT).lineHeight;
  const subtitle = useScaledFontSize(SUBTITLE_SIZE, LARGEST_TEXT).lineHeight;
  return Math.max(playlistListItemHeight, Math.ceil(3 * name + subtitle + 12));
}
