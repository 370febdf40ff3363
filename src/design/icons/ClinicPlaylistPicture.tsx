import Svg, { Circle, Path } from "react-native-svg";
import { atomColors } from "#/design/tokens/atomColors";
import type { IconProps } from "./Icon";

/** A list of phrases with a cross: what a clinic shares. */
export function ClinicPlaylistPicture({
  width = 35,
  height = 35,
  color = atomColors.B90LapisLazuli,
}: IconProps) {
  return (
    <Svg width={width} height={height} viewBox="0 0 24 24" fill="none">
      <Path d="M4 6h16M4 11.5h6M4 17h5" stroke={color} strokeWidth={2} strokeLinecap="round" />
      <Circle cx={16.5} cy={15.5} r={5} fill={color} />
      <Path
        d="M16.5 13v5M14 15.5h5"
        stroke={atomColors.N10White}
        strokeWidth={1.8}
        strokeLinecap="round"
      />
    </Svg>
  );
}
