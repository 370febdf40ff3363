/*
 * Draws four squares in fixed colours; a `color` from the caller has no effect.
 */
import Svg, { Rect } from "react-native-svg";
import type { IconProps } from "./Icon";

export function MicrosoftLogo({ width = 24, height = 24 }: IconProps) {
  // Squares of 10 with gaps and margins of 1 add up to 23.
  return (
    <Svg width={width} height={height} viewBox="0 0 23 23">
      <Rect x={1} y={1} width={10} height={10} fill="#F25022" />
      <Rect x={12} y={1} width={10} height={10} fill="#7FBA00" />
      <Rect x={1} y={12} width={10} height={10} fill="#00A4EF" />
      <Rect x={12} y={12} width={10} height={10} fill="#FFB900" />
    </Svg>
  );
}
