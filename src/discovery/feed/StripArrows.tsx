import type { StripArrowsProps } from "./StripArrowsProps";

/** Fingers need none. */
export function StripArrows(_props: StripArrowsProps) {
  return null;
}
