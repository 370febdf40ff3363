/*
 * Draws two speech bubbles with a magnifying glass over them. Of its props it uses just the size,
 * which falls back to 180 by 166.
 */
import { Circle, Path } from "react-native-svg";
import { atomColors as c } from "#/design/tokens/atomColors";
import { Bubble, Picture, Spark, type PictureProps } from "./motifs";

/** Phrases waiting to be found. */
export function SearchStartPicture({ width = 180, height = 166 }: PictureProps) {
  // The glass comes after the bubbles to cover the left end of the lower one, and its lens after
  // the handle to hide the joint. The highlight is a quarter circle of radius 15 around the lens's
  // centre, 94, 120.
  return (
    <Picture width={width} height={height}>
      <Bubble x={56} y={36} width={92} height={38} lineColor={c.T20LightCyan} lines={[0.9, 0.5]} />
      <Bubble
        x={94}
        y={94}
        width={112}
        height={38}
        tail="right"
        color={c.T60LMRTealLight}
        lineColor={c.N10White}
        lines={[1, 0.65]}
      />
      <Path d="m118 146 26 28" stroke={c.T100DeepJungle} strokeWidth={12} strokeLinecap="round" />
      <Circle cx={94} cy={120} r={32} fill={c.N10White} stroke={c.T80LMRTealDark} strokeWidth={9} />
      <Path
        d="M79 120a15 15 0 0 1 15-15"
        stroke={c.T30Opal}
        strokeWidth={6}
        strokeLinecap="round"
      />
      <Spark x={168} y={46} scale={1.3} />
      <Spark x={196} y={74} scale={0.8} color={c.P40FlamingoPink} />
    </Picture>
  );
}
