/*
 * Draws a white tick on two discs with sparks around them, handing its props on to Picture.
 */
import { Circle, Path } from "react-native-svg";
import { atomColors as c } from "#/design/tokens/atomColors";
import { Picture, Spark, type PictureProps } from "./motifs";

/**
 * The discs share the centre 120, 102, so the larger one shows as a ring 12 wide (52 - 40). The
 * tick must come after both.
 */
export function DonePicture(props: PictureProps) {
  return (
    <Picture {...props}>
      <Circle cx={120} cy={102} r={52} fill={c.T60LMRTealLight} />
      <Circle cx={120} cy={102} r={40} fill={c.T80LMRTealDark} />
      <Path
        d="m102 103 13 13 24-27"
        stroke={c.N10White}
        strokeWidth={10}
        strokeLinecap="round"
        strokeLinejoin="round"
      />
      <Spark x={186} y={58} scale={1.4} />
      <Spark x={54} y={70} color={c.P40FlamingoPink} />
      <Spark x={188} y={142} scale={0.8} color={c.B40HorizonBlue} />
      <Spark x={62} y={146} scale={0.9} />
    </Picture>
  );
}
