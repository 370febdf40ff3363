import type { StripArrowsProps } from "./StripArrowsProps";

/** Touch screens need no arrows. */
export function StripArrows(_props: StripArrowsProps) {
  return null;
}
