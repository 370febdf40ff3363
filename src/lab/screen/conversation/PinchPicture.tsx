import { Circle, G, Path } from "react-native-svg";
import { Bubble, Picture, Spark } from "#/design/pictures/motifs";
import { atomColors as c } from "#/design/tokens/atomColors";

/** Two fingers pull a sentence larger. */
export function PinchPicture({ height }: { height: number }) {
  return (
    <Picture width={240} height={height}>
      <Bubble
        x={46}
        y={48}
        width={148}
        height={82}
        color={c.T80LMRTealDark}
        lineColor={c.T20LightCyan}
        lines={[1, 0.7, 0.85]}
      />
      <G stroke={c.P60LMRPinkLight} strokeWidth={5} strokeLinecap="round" strokeLinejoin="round">
        <Path d="M104 104 78 130M78 114v16h16" />
        <Path d="M138 74l26-26M148 48h16v16" />
      </G>
      <Circle cx={112} cy={96} r={11} fill={c.BR10Almond} stroke={c.N10White} strokeWidth={3} />
      <Circle cx={130} cy={82} r={11} fill={c.BR10Almond} stroke={c.N10White} strokeWidth={3} />
      <Spark x={206} y={52} />
      <Spark x={40} y={40} scale={0.7} color={c.P40FlamingoPink} />
    </Picture>
  );
}
