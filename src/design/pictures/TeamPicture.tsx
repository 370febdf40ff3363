/*
 * Sets three people side by side in the space of `Picture`. The larger nurse in the middle comes
 * last, so those shoulders (x 76.3 to 163.7) cover the inner ones of the other two.
 */
import { atomColors as c } from "#/design/tokens/atomColors";
import { Person, Picture, Spark, type PictureProps } from "./motifs";

/** Colleagues of one clinic. */
export function TeamPicture(props: PictureProps) {
  return (
    <Picture {...props}>
      <Person
        x={62}
        y={96}
        scale={0.9}
        skin={c.BR40Camel}
        hair={c.N80Jet}
        clothes={c.B60LMRBlueLight}
      />
      <Person
        x={178}
        y={96}
        scale={0.9}
        clothes={c.P60LMRPinkLight}
        hair={c.Y100GoldenBrown}
        longHair
      />
      <Person x={120} y={92} scale={1.15} skin={c.BR20DesertSand} nurse />
      <Spark x={120} y={36} />
    </Picture>
  );
}
