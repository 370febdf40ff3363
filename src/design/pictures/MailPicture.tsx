/*
 * Draws a letter in an open envelope with a ticked seal, handing its props on to Picture.
 */
import { Circle, Path, Rect } from "react-native-svg";
import { atomColors as c } from "#/design/tokens/atomColors";
import { Picture, Spark, type PictureProps } from "./motifs";

/** A letter on its way: codes, news, consent. */
export function MailPicture(props: PictureProps) {
  // The letter sits between two parts of the envelope: the back with its raised flap is drawn
  // before it, the front with its notch after it. At the letter's left side, x 70, the front
  // begins at y 108 and hides what lies below. The back's stroke has its fill's colour and rounds
  // the corners.
  return (
    <Picture {...props}>
      <Path
        d="M52 88 120 40l68 48v72H52Z"
        fill={c.T80LMRTealDark}
        strokeLinejoin="round"
        stroke={c.T80LMRTealDark}
        strokeWidth={8}
      />
      <Rect x={70} y={48} width={100} height={88} rx={10} fill={c.N10White} />
      <Rect x={84} y={66} width={56} height={8} rx={4} fill={c.T30Opal} />
      <Rect x={84} y={82} width={72} height={8} rx={4} fill={c.T20LightCyan} />
      <Path
        d="m50 94 60 42c6 4 14 4 20 0l60-42v62c0 6-4 10-10 10H60c-6 0-10-4-10-10Z"
        fill={c.T60LMRTealLight}
      />
      <Circle cx={182} cy={62} r={17} fill={c.Y60LMRYellowLight} />
      <Path
        d="m174.5 62.5 5.5 5.5 10-11"
        stroke={c.N10White}
        strokeWidth={4.5}
        strokeLinecap="round"
        strokeLinejoin="round"
      />
      <Spark x={40} y={66} color={c.P40FlamingoPink} />
    </Picture>
  );
}
