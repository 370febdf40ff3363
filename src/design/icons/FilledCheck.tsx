/*
 * Draws a white tick on a filled disc; `color` changes the disc only.
 */
import Svg, { Circle, Path } from "react-native-svg";
import { atomColors } from "#/design/tokens/atomColors";
import type { IconProps } from "./Icon";

export function FilledCheck({
  width = 24,
  height = 24,
  color = atomColors.T70PersianGreen,
}: IconProps) {
  // A radius of 11 in a box of 24 leaves one unit free on each side.
  return (
    <Svg width={width} height={height} viewBox="0 0 24 24" fill="none">
      <Circle cx={12} cy={12} r={11} fill={color} />
      <Path
        d="m7.2 12.4 3.3 3.3 6.4-6.8"
        stroke="#fff"
        strokeWidth={2.6}
        strokeLinecap="round"
        strokeLinejoin="round"
      />
    </Svg>
  );
}
