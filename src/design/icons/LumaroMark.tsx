import Svg, { Path } from "react-native-svg";
import { atomColors } from "#/design/tokens/atomColors";
import type { IconProps } from "./Icon";

/** Two voices that meet: two speech bubbles, one over the other. In one colour when one is given. */
export function LumaroMark({ width = 48, height = 48, color }: IconProps) {
  return (
    <Svg width={width} height={height} viewBox="0 0 48 48" fill="none">
      <Path
        d="M19 5h12c8.3 0 15 6.3 15 14 0 4.4-2.2 8.4-5.6 10.9l1 5.9c.2 1-.9 1.7-1.7 1.2L34.3 33H31"
        fill={color ?? atomColors.T60LMRTealLight}
        fillOpacity={color ? 0.45 : 1}
      />
      <Path
        d="M17 9h12c8.3 0 15 6.5 15 14.5S37.3 38 29 38h-8.5l-8.2 5.6c-.9.6-2.1-.1-2-1.2l.6-6.3C5.9 33.7 2 29 2 23.5 2 15.5 8.7 9 17 9Z"
        fill={color ?? atomColors.T80LMRTealDark}
      />
      <Path
        d="M14 20.5v6M20 17v13M26 19.5v8M32 21.5v4"
        stroke={atomColors.N10White}
        strokeWidth={3}
        strokeLinecap="round"
      />
    </Svg>
  );
}
