/*
 * Draws a phone with a download arrow in front of a cloud, handing its props on to Picture.
 */
import { Path, Rect } from "react-native-svg";
import { atomColors as c } from "#/design/tokens/atomColors";
import { Picture, Spark, type PictureProps } from "./motifs";

/** A phone that has everything with it. */
export function OfflinePicture(props: PictureProps) {
  // The arrow is one path of three strokes: shaft, head and the line below. It is centred on x 121
  // like the phone and its screen, so the three move together.
  return (
    <Picture {...props}>
      <Path
        d="M66 118c-16 0-28-11-28-26 0-14 10-24 23-26 5-18 21-30 41-30 19 0 35 11 41 28 17 0 31 12 31 28s-13 26-29 26Z"
        fill={c.T30Opal}
      />
      <Rect x={88} y={62} width={66} height={112} rx={13} fill={c.T100DeepJungle} />
      <Rect x={95} y={72} width={52} height={86} rx={6} fill={c.N10White} />
      <Path
        d="M121 90v34m-14-13 14 14 14-14M107 142h28"
        stroke={c.T70PersianGreen}
        strokeWidth={7}
        strokeLinecap="round"
        strokeLinejoin="round"
      />
      <Spark x={190} y={62} />
    </Picture>
  );
}
