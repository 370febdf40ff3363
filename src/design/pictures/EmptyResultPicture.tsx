/*
 * Draws a sheet with faint lines and a magnifying glass with a small face over it. Of its props it
 * uses just the size, which falls back to 130 by 125.
 */
import { Circle, Path, Rect } from "react-native-svg";
import { atomColors as c } from "#/design/tokens/atomColors";
import { Picture, Spark, type PictureProps } from "./motifs";

/** A magnifying glass over an empty sheet. */
export function EmptyResultPicture({ width = 130, height = 125 }: PictureProps) {
  // The handle comes before the lens, whose rim then hides the handle's rounded start. The eyes at
  // 138 and 158 and the mouth from 141 to 155 are all centred on the lens at x 148, so they have
  // to move with it.
  return (
    <Picture width={width} height={height}>
      <Rect x={54} y={36} width={104} height={126} rx={14} fill={c.N10White} />
      <Rect x={70} y={58} width={56} height={9} rx={4.5} fill={c.T20LightCyan} />
      <Rect x={70} y={78} width={72} height={9} rx={4.5} fill={c.T10MintCream} />
      <Rect x={70} y={98} width={40} height={9} rx={4.5} fill={c.T10MintCream} />
      <Path d="m172 142 22 24" stroke={c.T90Skobeloff} strokeWidth={13} strokeLinecap="round" />
      <Circle
        cx={148}
        cy={116}
        r={33}
        fill={c.T20LightCyan}
        stroke={c.T80LMRTealDark}
        strokeWidth={9}
      />
      <Circle cx={138} cy={111} r={3.5} fill={c.T90Skobeloff} />
      <Circle cx={158} cy={111} r={3.5} fill={c.T90Skobeloff} />
      <Path d="M141 125h14" stroke={c.T90Skobeloff} strokeWidth={4} strokeLinecap="round" />
      <Spark x={190} y={54} scale={1.2} />
    </Picture>
  );
}
