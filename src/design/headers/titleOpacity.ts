import { headerVariables } from "#/design/tokens/sizes";
import type { StackHeaderOptions } from "./StackHeaderOptions";

/** How far the content below a header is scrolled, and the height of its own large title where that counts. */
export interface Scrolled {
  offset: number;
  titleHeight?: number;
}

export function getTitleOpacity(options: StackHeaderOptions, scrolled?: Scrolled): number {
  if (options.alwaysShowTitle) return 1;
  if (!scrolled?.offset) return 0;
  const { offset, titleHeight } = scrolled;
  const full =
    options.scrollOffsetForFullTitleOpacity ??
    titleHeight ??
    headerVariables.scrollOffsetForFullTitleOpacity;
  const start = options.scrollOffsetForTitleFadeinStart ?? full / 2;
  if (full <= start) return offset > full ? 1 : 0;
  return Math.max(0, Math.min(1, (offset - start) / (full - start)));
}
