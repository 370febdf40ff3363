import { Circle, Path, Rect } from "react-native-svg";
import { atomColors as c } from "#/design/tokens/atomColors";
import { Bubble, Person, Picture, type PictureProps } from "./motifs";

/** Everyday care: a nurse beside a bed. */
export function CarePicture(props: PictureProps) {
  return (
    <Picture {...props}>
      <Circle cx={188} cy={44} r={15} fill={c.Y50MaizeCrayola} />
      <Person x={74} y={84} nurse hair={c.BR100Bistre} skin={c.BR30Tumbleweed} />
      <Bubble x={104} y={34} width={58} height={34} lineColor={c.P40FlamingoPink}>
        <Path
          d="M29 26.5c-6-4-9.5-7.5-9.5-11.5a5 5 0 0 1 9.5-2.2 5 5 0 0 1 9.5 2.2c0 4-3.5 7.5-9.5 11.5Z"
          fill={c.P60LMRPinkLight}
        />
      </Bubble>
      <Rect x={34} y={92} width={8} height={84} rx={4} fill={c.T80LMRTealDark} />
      <Rect x={204} y={118} width={8} height={58} rx={4} fill={c.T80LMRTealDark} />
      <Rect x={132} y={104} width={62} height={26} rx={13} fill={c.N10White} />
      <Circle cx={168} cy={106} r={16} fill={c.BR10Almond} />
      <Path
        d="M152 104c-1-14 8-20 17-19 10 0 17 7 15 19-4-6-8-8-14-8-8 1-14 2-18 8Z"
        fill={c.N50Silver}
      />
      <Circle cx={163} cy={108} r={1.6} fill={c.N80Jet} />
      <Circle cx={174} cy={108} r={1.6} fill={c.N80Jet} />
      <Path d="M165 113.5c2 2 5 2 7 0" stroke={c.N80Jet} strokeWidth={1.8} strokeLinecap="round" />
      <Path d="M38 136c0-8 6-14 14-14h142c8 0 14 6 14 14v22H38Z" fill={c.T40OceanGreen} />
      <Path d="M38 142h170v20H38Z" fill={c.T60LMRTealLight} />
    </Picture>
  );
}
