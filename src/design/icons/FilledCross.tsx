/*
 * Draws a white cross on a filled disc.
 */
import Svg, { Circle, Path } from "react-native-svg";
import { atomColors } from "#/design/tokens/atomColors";
import type { IconProps } from "./Icon";

export function FilledCross({
  width = 24,
  height = 24,
  color = atomColors.R60LmrRedLight,
}: IconProps) {
  // One path holds both strokes: after the first ends at 15.8, 15.8, the pen moves up 7.6 and
  // draws back down to the left.
  return (
    <Svg width={width} height={height} viewBox="0 0 24 24" fill="none">
      <Circle cx={12} cy={12} r={11} fill={color} />
      <Path
        d="m8.2 8.2 7.6 7.6m0-7.6-7.6 7.6"
        stroke="#fff"
        strokeWidth={2.6}
        strokeLinecap="round"
      />
    </Svg>
  );
}
