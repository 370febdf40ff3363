/*
 * Draws a sheet with two pairs of text lines, a rule between them and a round seal on its corner,
 * handing its props on to Picture.
 */
import { Circle, G, Path, Rect } from "react-native-svg";
import { atomColors as c } from "#/design/tokens/atomColors";
import { Picture, Spark, type PictureProps } from "./motifs";

/** A translation that was checked: two lines that say the same, with a seal. */
export function CheckPicture(props: PictureProps) {
  // The seal comes after the sheet to lie over its edge: it reaches to x 198 where the sheet ends
  // at 174, while both end at y 170. Move the tick along with the circle, as its coordinates are
  // absolute.
  return (
    <Picture {...props}>
      <Rect x={62} y={34} width={112} height={136} rx={14} fill={c.N10White} />
      <Rect x={78} y={54} width={70} height={8} rx={4} fill={c.T80LMRTealDark} />
      <Rect x={78} y={70} width={48} height={8} rx={4} fill={c.T80LMRTealDark} />
      <Path d="M78 92h80" stroke={c.N30Platinum} strokeWidth={3} strokeLinecap="round" />
      <Rect x={78} y={106} width={78} height={8} rx={4} fill={c.T40OceanGreen} />
      <Rect x={78} y={122} width={40} height={8} rx={4} fill={c.T40OceanGreen} />
      <G>
        <Circle cx={170} cy={142} r={28} fill={c.Y60LMRYellowLight} />
        <Path
          d="m158 143 8.5 8.5 16-18"
          stroke={c.N10White}
          strokeWidth={7}
          strokeLinecap="round"
          strokeLinejoin="round"
        />
      </G>
      <Spark x={192} y={58} color={c.P40FlamingoPink} />
      <Spark x={42} y={122} scale={0.8} />
    </Picture>
  );
}
