import Svg, { Path } from "react-native-svg";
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
      {/* The cross is cut out: a tile may draw the whole picture white. */}
      <Path
        d="M16.5 10.5a5 5 0 1 0 0 10a5 5 0 1 0 0-10ZM15.6 12.5h1.8v2.1h2.1v1.8h-2.1v2.1h-1.8v-2.1h-2.1v-1.8h2.1Z"
        fill={color}
        fillRule="evenodd"
      />
    </Svg>
  );
}
