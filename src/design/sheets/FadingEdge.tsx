/*
 * Fades content into a colour at the top or bottom edge with a stack of plain bands, whose opacity
 * falls from the edge inwards.
 */
import { StyleSheet, View } from "react-native";
import { getColorWithOpacity } from "#/design/tokens/getColorWithOpacity";

/**
 * The opacities follow from this: 0.7 at the edge, about 0.25 for band 6 and 0.02 for the last.
 */
const BANDS = 12;

/** From the edge inwards. */
const opacities = Array.from({ length: BANDS }, (_, band) => 0.7 * (1 - band / BANDS) ** 1.5);

interface FadingEdgeProps {
  edge: "top" | "bottom";
  color: string;
  height: number;
}

export function FadingEdge({ edge, color, height }: FadingEdgeProps) {
  // Rounded up so that no gap remains: a height of 30 gives bands of 3, 36 in all, and the frame
  // cuts off the inner 6.
  const bandHeight = Math.max(2, Math.ceil(height / BANDS));
  // Softens the steps between the bands.
  const boxShadow = `0px ${edge === "top" ? 1 : -1}px 2px ${getColorWithOpacity(color, 0.4)}`;
  return (
    <View aria-hidden style={[styles.edge, { [edge]: 0, height }]}>
      {opacities.map((opacity, band) => (
        <View
          key={opacity}
          style={[
            styles.band,
            {
              [edge]: band * bandHeight,
              height: bandHeight,
              backgroundColor: getColorWithOpacity(color, opacity),
              boxShadow,
            },
          ]}
        />
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  edge: {
    position: "absolute",
    left: 0,
    right: 0,
    zIndex: 10,
    overflow: "hidden",
    pointerEvents: "none",
  },
  band: { position: "absolute", left: 0, right: 0 },
});
