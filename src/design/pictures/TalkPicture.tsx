import { atomColors as c } from "#/design/tokens/atomColors";
import { Bubble, Person, Picture, Spark, type PictureProps } from "./motifs";

/** A nurse and a patient who understand each other. */
export function TalkPicture(props: PictureProps) {
  return (
    <Picture {...props}>
      <Bubble
        x={34}
        y={20}
        width={84}
        height={40}
        color={c.T80LMRTealDark}
        lineColor={c.T20LightCyan}
        lines={[1, 0.6]}
      />
      <Bubble
        x={128}
        y={40}
        width={78}
        height={36}
        tail="right"
        lineColor={c.Y40YellowCrayola}
        lines={[0.95, 0.55]}
      />
      <Person x={72} y={110} nurse />
      <Person
        x={168}
        y={112}
        skin={c.BR40Camel}
        hair={c.BR100Bistre}
        clothes={c.Y60LMRYellowLight}
        longHair
      />
      <Spark x={124} y={24} />
    </Picture>
  );
}
