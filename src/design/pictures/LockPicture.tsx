/*
 * Draws a closed padlock with two sparks, handing its props on to Picture.
 */
import { Circle, Path, Rect } from "react-native-svg";
import { atomColors as c } from "#/design/tokens/atomColors";
import { Picture, Spark, type PictureProps } from "./motifs";

/**
 * The shackle comes first because its ends at y 92 have to vanish behind the body, which starts at
 * 86. Shackle, body and keyhole are all centred on x 120.
 */
export function LockPicture(props: PictureProps) {
  return (
    <Picture {...props}>
      <Path
        d="M92 92V70a28 28 0 0 1 56 0v22"
        stroke={c.T100DeepJungle}
        strokeWidth={13}
        strokeLinecap="round"
      />
      <Rect x={70} y={86} width={100} height={78} rx={18} fill={c.T70PersianGreen} />
      <Rect x={70} y={86} width={100} height={30} rx={15} fill={c.T60LMRTealLight} />
      <Circle cx={120} cy={122} r={11} fill={c.N10White} />
      <Path d="M120 126v16" stroke={c.N10White} strokeWidth={8} strokeLinecap="round" />
      <Spark x={186} y={62} scale={1.2} />
      <Spark x={52} y={128} scale={0.8} color={c.P40FlamingoPink} />
    </Picture>
  );
}
