/*
 * Draws a person, three sound waves and a phone with a microphone on its screen, handing its props
 * on to Picture.
 */
import { Path, Rect } from "react-native-svg";
import { atomColors as c } from "#/design/tokens/atomColors";
import { Person, Picture, Spark, type PictureProps } from "./motifs";

/** A person speaking into a phone. */
export function SpeakPicture(props: PictureProps) {
  // Each wave starts 11 further right and 7 higher than the one before and is 14 taller, which
  // keeps them all centred on y 95: the first runs from 86 to 104, the last from 72 to 118. The
  // microphone shares the phone's centre at x 186.
  return (
    <Picture {...props}>
      <Person
        x={88}
        y={84}
        scale={1.3}
        skin={c.BR50CafeAuLait}
        hair={c.BR100Bistre}
        clothes={c.P60LMRPinkLight}
        longHair
      />
      {[0, 1, 2].map((wave) => (
        <Path
          key={wave}
          d={`M${124 + wave * 11} ${86 - wave * 7}q${5 + wave * 2} ${9 + wave * 7} 0 ${18 + wave * 14}`}
          stroke={[c.T80LMRTealDark, c.T60LMRTealLight, c.T30Opal][wave]}
          strokeWidth={5}
          strokeLinecap="round"
        />
      ))}
      <Rect x={164} y={62} width={44} height={78} rx={9} fill={c.T100DeepJungle} />
      <Rect x={169} y={69} width={34} height={64} rx={4} fill={c.T10MintCream} />
      <Rect x={180} y={82} width={12} height={22} rx={6} fill={c.R60LmrRedLight} />
      <Path
        d="M175.500 96a10.500 10.500 0 0 0 21 0M186 107v8"
        stroke={c.R60LmrRedLight}
        strokeWidth={3}
        strokeLinecap="round"
      />
      <Spark x={146} y={42} />
      <Spark x={200} y={44} scale={0.7} color={c.P40FlamingoPink} />
    </Picture>
  );
}
