/*
 * Draws three lines and a heart in one colour.
 */
import Svg, { Path } from "react-native-svg";
import { atomColors } from "#/design/tokens/atomColors";
import type { IconProps } from "./Icon";

/** A list of phrases with a heart: a personal playlist. */
export function PlaylistPicture({
  width = 35,
  height = 35,
  color = atomColors.B90LapisLazuli,
}: IconProps) {
  // The lower lines end at x 11 and 9, where the first runs to 20, which leaves the lower right
  // corner free for the heart.
  return (
    <Svg width={width} height={height} viewBox="0 0 24 24" fill="none">
      <Path d="M4 6h16M4 11.5h7M4 17h5" stroke={color} strokeWidth={2} strokeLinecap="round" />
      <Path
        d="M16.5 20.3c-2.7-1.8-4.5-3.5-4.5-5.4a2.4 2.4 0 0 1 4.5-1.2 2.4 2.4 0 0 1 4.5 1.2c0 1.9-1.8 3.6-4.5 5.4Z"
        fill={color}
      />
    </Svg>
  );
}
