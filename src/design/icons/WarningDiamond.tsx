/*
 * Draws an outlined diamond with rounded corners and an exclamation mark inside.
 */
import Svg, { Path } from "react-native-svg";
import { atomColors } from "#/design/tokens/atomColors";
import type { IconProps } from "./Icon";

/** Marks translations that aren't verified. */
export function WarningDiamond({
  width = 24,
  height = 24,
  color = atomColors.Y100GoldenBrown,
}: IconProps) {
  // The mark's dot is a stroke only 0.1 long; its round caps widen it to a dot of about 2.2, so
  // other caps would make it nearly vanish.
  return (
    <Svg width={width} height={height} viewBox="0 0 24 24" fill="none">
      <Path
        d="M10.6 2.6a2 2 0 0 1 2.8 0l8 8a2 2 0 0 1 0 2.8l-8 8a2 2 0 0 1-2.8 0l-8-8a2 2 0 0 1 0-2.8Z"
        stroke={color}
        strokeWidth={2}
      />
      <Path d="M12 7.6v5.2m0 3.6v.1" stroke={color} strokeWidth={2.2} strokeLinecap="round" />
    </Svg>
  );
}
