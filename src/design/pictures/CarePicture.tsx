/*
 * Draws a static scene from shapes with fixed coordinates and palette colours, handing its props
 * on to Picture. There is no state: the order of the elements alone decides what covers what.
 */
import { Circle, Path, Rect } from "react-native-svg";
import { atomColors as c } from "#/design/tokens/atomColors";
import { Bubble, Person, Picture, type PictureProps } from "./motifs";

/** Everyday care: a nurse beside a bed. */
export function CarePicture(props: PictureProps) {
  // Drawn from back to front: the blanket starts at y 128 and so hides the lower edge of the
  // pillow, which reaches to 134, and the nurse comes last to stand before the bed. Both bedposts
  // end at y 178 (110 + 68 and 84 + 94). The heart is centred on x 28, half the bubble's width of
  // 56, so another width needs another path.
  return (
    <Picture {...props}>
      <Circle cx={178} cy={50} r={14} fill={c.Y50MaizeCrayola} />
      <Rect x={84} y={110} width={8} height={68} rx={4} fill={c.T90Skobeloff} />
      <Rect x={212} y={84} width={8} height={94} rx={4} fill={c.T90Skobeloff} />
      <Rect x={152} y={104} width={62} height={30} rx={13} fill={c.N10White} />
      <Circle cx={184} cy={110} r={17} fill={c.BR10Almond} />
      <Path
        d="M167 108c-1-15 8-21 18-20 11 0 18 7 16 20-4-6-8-8-15-8-8 1-15 2-19 8Z"
        fill={c.N50Silver}
      />
      <Circle cx={178} cy={112} r={1.7} fill={c.N80Jet} />
      <Circle cx={190} cy={112} r={1.7} fill={c.N80Jet} />
      <Path
        d="M180 118c2.5 2.5 5.5 2.5 8 0"
        stroke={c.N80Jet}
        strokeWidth={1.9}
        strokeLinecap="round"
      />
      <Path d="M88 142c0-9 6-14 15-14h100c8 0 13 5 13 14v22H88Z" fill={c.B30LightSkyBlue} />
      <Path d="M88 146h128v18H88Z" fill={c.B50BlueJeans} />
      <Bubble x={96} y={34} width={56} height={34} lineColor={c.P40FlamingoPink}>
        <Path
          d="M28 26.5c-6-4-9.5-7.5-9.5-11.5a5 5 0 0 1 9.5-2.2 5 5 0 0 1 9.5 2.2c0 4-3.5 7.5-9.5 11.5Z"
          fill={c.P60LMRPinkLight}
        />
      </Bubble>
      <Person x={62} y={92} scale={1.12} nurse hair={c.BR100Bistre} skin={c.BR30Tumbleweed} />
    </Picture>
  );
}
