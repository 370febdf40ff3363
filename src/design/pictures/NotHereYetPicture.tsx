/*
 * Draws a plant with two leaves in a pot, handing its props on to Picture.
 */
import { Path, Rect } from "react-native-svg";
import { atomColors as c } from "#/design/tokens/atomColors";
import { Picture, Spark, type PictureProps } from "./motifs";

/** A seedling: something is growing here. */
export function NotHereYetPicture(props: PictureProps) {
  // The rim comes last: it covers the foot of the stem at y 134 and the pot's upper edge, and
  // stands out by 6 on both sides (76 to 164 over 82 to 158).
  return (
    <Picture {...props}>
      <Path d="M120 134V84" stroke={c.T80LMRTealDark} strokeWidth={7} strokeLinecap="round" />
      <Path d="M120 100C90 102 74 86 74 58c30-2 46 14 46 42Z" fill={c.T60LMRTealLight} />
      <Path d="M120 88c0-26 14-42 44-42 0 28-16 44-44 42Z" fill={c.T70PersianGreen} />
      <Path d="M82 134h76l-9 36c-1 4-4 6-8 6H99c-4 0-7-2-8-6Z" fill={c.Y60LMRYellowLight} />
      <Rect x={76} y={126} width={88} height={16} rx={8} fill={c.Y80LMRYellowDark} />
      <Spark x={184} y={92} color={c.P40FlamingoPink} />
    </Picture>
  );
}
