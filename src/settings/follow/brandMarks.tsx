/*
 * Draws the marks of four social networks as vector icons. They share one frame, a grid of 24 by
 * 24 units that scales to the requested size, and take their color from the props.
 */
import Svg, { Circle, Path, Rect } from "react-native-svg";
import type { IconProps } from "#/design/icons/Icon";

/**
 * The coordinates stay on the 24-unit grid whatever the size: at a width and height of 48, a
 * stroke of 2 is drawn 4 wide. The shapes inherit `fill: "none"`, so only those with a `fill` of
 * their own are solid.
 */
const frame = ({ width = 24, height = 24 }: IconProps) => ({
  width,
  height,
  viewBox: "0 0 24 24",
  fill: "none",
});

export function InstagramMark(props: IconProps) {
  // Shared by the square and the large circle, which are outlined; the small dot is filled
  // instead.
  const line = { stroke: props.color, strokeWidth: 2 };
  return (
    <Svg {...frame(props)}>
      <Rect x={3} y={3} width={18} height={18} rx={5} {...line} />
      <Circle cx={12} cy={12} r={4} {...line} />
      <Circle cx={17} cy={7} r={1.2} fill={props.color} />
    </Svg>
  );
}

export function TwitterMark(props: IconProps) {
  return (
    <Svg {...frame(props)}>
      <Path d="M4 4l12.5 16H20L7.5 4H4Z" stroke={props.color} strokeWidth={1.8} />
      <Path d="M4.5 20l6-6.8M13.5 10.4 19.2 4" stroke={props.color} strokeWidth={1.8} />
    </Svg>
  );
}

export function LinkedInMark(props: IconProps) {
  return (
    <Svg {...frame(props)}>
      <Circle cx={5.5} cy={5.5} r={2} fill={props.color} />
      <Path
        d="M5.5 10v10M11 20V10m0 5c0-3 2-4.5 4.2-4.5S19 12 19 15v5"
        stroke={props.color}
        strokeWidth={3}
      />
    </Svg>
  );
}

export function FacebookMark(props: IconProps) {
  return (
    <Svg {...frame(props)}>
      <Path
        d="M12 22V8.5C12 5.8 13.3 4 16 4h1.5M8 12.5h8.5"
        stroke={props.color}
        strokeWidth={3.2}
      />
    </Svg>
  );
}
