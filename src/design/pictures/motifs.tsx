/*
 * Holds the building blocks of the pictures. `Picture` opens an SVG with a fixed coordinate space
 * and paints the ground, then its children on top in their order. People, bubbles and sparks are
 * drawn around their own origin, which `place` moves and scales to the wanted spot. Nothing here
 * keeps state.
 */
import type { ReactNode } from "react";
import Svg, { Circle, G, Path, Rect } from "react-native-svg";
import { atomColors as c } from "#/design/tokens/atomColors";
import { hiddenFromScreenreadersProps } from "#/design/tokens/hiddenFromScreenreadersProps";

export interface PictureProps {
  width?: number;
  height?: number;
}

/** Every picture stands on the same soft ground, 240 by 200, and is scaled as a whole. */
export function Picture({
  width = 240,
  height = 200,
  children,
}: PictureProps & { children: ReactNode }) {
  // Width and height change the outer size while the viewBox stays: at 120 by 100, a child's point
  // (120, 100) shows at (60, 50).
  return (
    <Svg
      {...hiddenFromScreenreadersProps}
      width={width}
      height={height}
      viewBox="0 0 240 200"
      fill="none"
    >
      <Path
        d="M38 58C58 22 108 10 150 20c44 10 76 42 74 84-2 44-42 76-92 80-52 4-104-14-116-54-6-22 8-44 22-72Z"
        fill={c.T10MintCream}
      />
      {children}
    </Svg>
  );
}

interface Place {
  x: number;
  y: number;
  scale?: number;
}

/**
 * Scales around the motif's own origin before the move, so (x, y) stays put at any scale. With x
 * 62, y 96 and scale 0.9, the point (6.5, 4) lands at (67.85, 99.6).
 */
function place({ x, y, scale = 1 }: Place): string {
  return `translate(${x} ${y}) scale(${scale})`;
}

interface PersonProps extends Place {
  skin?: string;
  hair?: string;
  clothes?: string;
  /** A scarf or long hair falls over the shoulders. */
  longHair?: boolean;
  /**
   * Wins over `clothes`, and adds the collar and the badge.
   */
  nurse?: boolean;
}

/** Seen from the chest up; (x, y) is the middle of the face. */
export function Person({
  skin = c.BR10Almond,
  hair = c.BR80VanDykeBrown,
  clothes = c.Y60LMRYellowLight,
  longHair,
  nurse,
  ...at
}: PersonProps) {
  // Later shapes cover earlier ones: long hair lies behind the body, the front hair above the
  // face.
  return (
    <G transform={place(at)}>
      {longHair ? (
        <Path
          d="M-21 2C-23-17-12-25 0-25S23-17 21 2c-1 14 2 24 5 30H-26c3-6 6-16 5-30Z"
          fill={hair}
        />
      ) : null}
      <Path
        d="M-38 68v-2c0-26 14-38 38-38s38 12 38 38v2a6 6 0 0 1-6 6h-64a6 6 0 0 1-6-6Z"
        fill={nurse ? c.T70PersianGreen : clothes}
      />
      <Path d="M-9 14h18v14c0 6-4 10-9 10s-9-4-9-10Z" fill={skin} />
      <Path d="M-9 19c5 4 13 4 18 0v5c-5 4-13 4-18 0Z" fill={c.BR100Bistre} fillOpacity={0.14} />
      {nurse ? (
        <Path
          d="m-13 30 13 18 13-18"
          stroke={c.T90Skobeloff}
          strokeWidth={4}
          strokeLinecap="round"
          strokeLinejoin="round"
        />
      ) : null}
      {nurse ? (
        <G>
          <Rect x={14} y={48} width={13} height={13} rx={3} fill={c.N10White} />
          <Path
            d="M20.5 51.5v6M17.5 54.5h6"
            stroke={c.R50Cinnabar}
            strokeWidth={2.2}
            strokeLinecap="round"
          />
        </G>
      ) : null}
      <Circle cx={0} cy={2} r={18} fill={skin} />
      <Path
        d={
          longHair
            ? "M-19 4c-3-18 7-27 19-27S22-14 19 4C17-5 11-11 2-12c-10 0-18 6-21 16Z"
            : "M-19 2c-4-17 6-27 20-26 13 0 21 10 18 26-2-7-6-11-12-12-9 2-17 1-20-1-3 3-5 7-6 13Z"
        }
        fill={hair}
      />
      <Circle cx={-6.5} cy={4} r={1.8} fill={c.N80Jet} />
      <Circle cx={6.5} cy={4} r={1.8} fill={c.N80Jet} />
      <Path d="M-5 10.5c3 3 7 3 10 0" stroke={c.N80Jet} strokeWidth={2} strokeLinecap="round" />
    </G>
  );
}

interface BubbleProps extends Place {
  width: number;
  height: number;
  color?: string;
  /** Side of the tail. */
  tail?: "left" | "right";
  lineColor?: string;
  /** Lengths of the written lines, as parts of the width. */
  lines?: number[];
  children?: ReactNode;
}

/** (x, y) is the upper left corner. */
export function Bubble(props: BubbleProps) {
  const {
    width,
    height,
    color = c.N10White,
    tail = "left",
    lineColor = c.T30Opal,
    lines = [],
    children,
    ...at
  } = props;
  // Middle of the tail's base: 54 for a width of 74 with the tail on the right.
  const foot = tail === "left" ? 20 : width - 20;
  // The pen stands at `foot + 9` before the last stroke, which goes 18 back for -1 and straight
  // down for 1. The tip so lies below the outer end of the base.
  const side = tail === "left" ? -1 : 1;
  // The written lines are centred in the height: with a height of 40, two of them start at 11.5
  // and 22.5, and the second ends 11.5 above the lower edge. 14 stay free at both sides, so a
  // length of 0.6 at width 80 gives 52 * 0.6 = 31.2.
  return (
    <G transform={place(at)}>
      <Path
        d={`M${foot - 9} ${height - 2}h18l${side * 9 - 9} 13Z`}
        fill={color}
        stroke={color}
        strokeWidth={2}
        strokeLinejoin="round"
      />
      <Rect width={width} height={height} rx={Math.min(15, height / 2)} fill={color} />
      {lines.map((length, index) => (
        <Rect
          key={length}
          x={14}
          y={height / 2 - lines.length * 5.5 + index * 11 + 2.5}
          width={(width - 28) * length}
          height={6}
          rx={3}
          fill={lineColor}
        />
      ))}
      {children}
    </G>
  );
}

/**
 * A star whose four points lie 9 from its centre (x, y) before scaling.
 */
export function Spark({ color = c.Y60LMRYellowLight, ...at }: Place & { color?: string }) {
  return (
    <Path
      transform={place(at)}
      d="M0-9c1 6 3 8 9 9-6 1-8 3-9 9-1-6-3-8-9-9 6-1 8-3 9-9Z"
      fill={color}
    />
  );
}
