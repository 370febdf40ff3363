/*
 * Draws two overlapping bubbles with four white bars on the front one, like a sound wave.
 */
import Svg, { Path } from "react-native-svg";
import { atomColors } from "#/design/tokens/atomColors";
import type { IconProps } from "./Icon";

/** Two voices that meet: two speech bubbles, one over the other. In one colour when one is given. */
export function LumaroMark({ width = 48, height = 48, color }: IconProps) {
  // The order matters, as later paths cover earlier ones. With a single colour the rear bubble is
  // drawn at 0.45 opacity, or the two would merge into one shape. The bars stay white either way.
  return (
    <Svg width={width} height={height} viewBox="0 0 48 48" fill="none">
      <Path
        d="M25 3h8c7.2 0 13 5.8 13 13 0 4.3-2.1 8.1-5.3 10.5l.8 5.7c.1 1-.9 1.7-1.8 1.2L33 29h-8c-7.2 0-13-5.8-13-13S17.8 3 25 3Z"
        fill={color ?? atomColors.T60LMRTealLight}
        fillOpacity={color ? 0.45 : 1}
      />
      <Path
        d="M15 13h9c7.2 0 13 5.6 13 12.5S31.2 38 24 38h-6l-7.5 5.2c-.9.6-2-.1-1.9-1.1l.5-5.4C4.7 34.5 2 30.3 2 25.5 2 18.6 7.8 13 15 13Z"
        fill={color ?? atomColors.T80LMRTealDark}
      />
      <Path
        d="M12.5 23.5v4M17.2 20.5v10M21.9 22.5v6M26.6 24v3"
        stroke={atomColors.N10White}
        strokeWidth={2.6}
        strokeLinecap="round"
      />
    </Svg>
  );
}
