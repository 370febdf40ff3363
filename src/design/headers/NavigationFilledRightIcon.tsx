/*
 * Draws a filled disc with a chevron pointing right, both in colours that the caller can replace.
 */
import Svg, { Circle, Path } from "react-native-svg";
import type { IconProps } from "#/design/icons/Icon";
import { atomColors } from "#/design/tokens/atomColors";

interface NavigationFilledRightIconProps extends IconProps {
  backgroundColor?: string;
}

/** Marks a control that opens another screen. */
export function NavigationFilledRightIcon({
  width = 16,
  height = 16,
  backgroundColor = atomColors.T20LightCyan,
  color = atomColors.T80LMRTealDark,
}: NavigationFilledRightIconProps) {
  // The curve rounds the chevron's tip: its control point is at x 10.5, but the line turns at
  // 10.3. Other sizes scale the whole 16 by 16 drawing.
  return (
    <Svg width={width} height={height} viewBox="0 0 16 16" fill="none">
      <Circle cx={8} cy={8} r={8} fill={backgroundColor} />
      <Path
        d="M6.5 4 L10.1 7.6 Q10.5 8 10.1 8.4 L6.5 12"
        stroke={color}
        strokeWidth={2}
        strokeLinecap="round"
        strokeLinejoin="round"
      />
    </Svg>
  );
}
