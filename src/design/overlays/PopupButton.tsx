/*
 * Draws one button of a popup's button row, which shares the width equally with its neighbour.
 */
import { Pressable, StyleSheet } from "react-native";
import { insideRing } from "#/design/buttons/insideRing";
import { AppTextSecondary } from "#/design/text/AppText";
import { useScaledFontSize } from "#/design/text/useScaledFontSize";
import { atomColors } from "#/design/tokens/atomColors";

interface PopupButtonProps {
  text: string;
  /**
   * Without it the label keeps the text component's own colour.
   */
  color?: string;
  /** Another button stands beside it. */
  hasNeighbour?: boolean;
  onPress: () => void;
}

export function PopupButton({ text, color, hasNeighbour, onPress }: PopupButtonProps) {
  // The minimum height is one scaled line plus 24, the vertical padding of 12 counted twice. A
  // line height of 20 gives 44.
  const { lineHeight } = useScaledFontSize(1);
  return (
    <Pressable
      {...insideRing}
      role="button"
      aria-label={text}
      onPress={onPress}
      style={({ pressed }) => [
        styles.button,
        { minHeight: lineHeight + 24 },
        hasNeighbour && styles.divided,
        pressed && styles.pressed,
      ]}
    >
      <AppTextSecondary style={[styles.label, color ? { color } : null]}>{text}</AppTextSecondary>
    </Pressable>
  );
}

/**
 * `divided` draws its line at the end edge, so it changes sides with the writing direction.
 * `pressed` comes last in the list, so its background wins.
 */
const styles = StyleSheet.create({
  button: {
    flex: 1,
    alignItems: "center",
    justifyContent: "center",
    paddingVertical: 12,
    paddingHorizontal: 8,
    backgroundColor: atomColors.N10White,
  },
  divided: { borderEndWidth: 1, borderColor: atomColors.N30Platinum },
  pressed: { backgroundColor: atomColors.N20Cultured },
  label: { textAlign: "center" },
});
