import { headerVariables } from "#/design/tokens/sizes";
import type { StackHeaderOptions } from "./StackHeaderOptions";

export function getTitleOpacity(options: StackHeaderOptions): number {
  if (options.alwaysShowTitle) return 1;
  const { scrollOffset } = options;
  if (!scrollOffset) return 0;
  const full =
    options.scrollOffsetForFullTitleOpacity ?? headerVariables.scrollOffsetForFullTitleOpacity;
  const start = options.scrollOffsetForTitleFadeinStart ?? full / 2;
  if (full === start) return scrollOffset > full ? 1 : 0;
  return Math.max(0, Math.min(1, (scrollOffset - start) / (full - start)));
}
