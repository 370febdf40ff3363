import Svg, { Path } from "react-native-svg";
import type { IconProps } from "#/design/icons/Icon";

const disc = "M18 0a18 18 0 1 0 0 36 18 18 0 0 0 0-36Z";

/** Draws a filled disc with the sign cut out. */
const drawDisc = (sign: string) =>
  function Disc({ width = 36, height = 36, color }: IconProps) {
    return (
      <Svg width={width} height={height} viewBox="0 0 36 36">
        <Path fillRule="evenodd" fill={color} d={disc + sign} />
      </Svg>
    );
  };

export const PlayDisc = drawDisc(
  "M14 11.2v13.6c0 .8.9 1.3 1.6.8l10-6.8c.6-.4.6-1.2 0-1.6l-10-6.8c-.7-.5-1.6 0-1.6.8Z",
);
export const StopDisc = drawDisc(
  "M13.5 12h9c.8 0 1.5.7 1.5 1.5v9c0 .8-.7 1.5-1.5 1.5h-9c-.8 0-1.5-.7-1.5-1.5v-9c0-.8.7-1.5 1.5-1.5Z",
);
