/*
 * Draws two people talking, with a speech bubble above either of them, from the shared motifs.
 * Coordinates count in the 240 by 200 space of `Picture`: the left bubble ends at x 122 (42 + 80)
 * and the right one starts at 126, so they don't touch.
 */
import { atomColors as c } from "#/design/tokens/atomColors";
import { Bubble, Person, Picture, Spark, type PictureProps } from "./motifs";

/** A nurse and a patient who understand each other. */
export function TalkPicture(props: PictureProps) {
  return (
    <Picture {...props}>
      <Bubble
        x={42}
        y={24}
        width={80}
        height={40}
        color={c.T80LMRTealDark}
        lineColor={c.T20LightCyan}
        lines={[1, 0.6]}
      />
      <Bubble
        x={126}
        y={40}
        width={74}
        height={34}
        tail="right"
        color={c.Y50MaizeCrayola}
        lineColor={c.N10White}
        lines={[0.95, 0.55]}
      />
      <Person x={76} y={114} nurse />
      <Person
        x={164}
        y={114}
        skin={c.BR40Camel}
        hair={c.BR100Bistre}
        clothes={c.P60LMRPinkLight}
        longHair
      />
      <Spark x={142} y={28} color={c.P40FlamingoPink} />
    </Picture>
  );
}
