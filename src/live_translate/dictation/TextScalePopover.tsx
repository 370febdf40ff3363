/*
 * Lays a card with a slider over the dictation page, low enough to leave the text in view. The
 * value belongs to the parent: each move of the slider goes out at once and comes back as
 * currentValue. There is nothing to confirm or undo, so closing keeps the last size.
 */
import { useRef } from "react";
import { Pressable, StyleSheet, View } from "react-native";
import { Slider } from "#/design/cards/Slider";
import { useBackPress } from "#/design/overlays/useBackPress";
import { useFocusInside } from "#/design/overlays/useFocusInside";
import { AppTextBoldSecondary } from "#/design/text/AppText";
import { atomColors } from "#/design/tokens/atomColors";
import { atomShadows } from "#/design/tokens/atomShadows";
import { isWebBuild } from "#/platform/target";

interface TextScalePopoverProps {
  title: string;
  currentValue: number;
  onClose: () => void;
  onValueChange: (value: number) => void;
}

/** Sets the dictation's text size, with the text in view. */
export function TextScalePopover(props: TextScalePopoverProps) {
  const { title, currentValue, onClose, onValueChange } = props;
  const card = useRef<View>(null);
  useFocusInside(card);
  useBackPress(() => {
    onClose();
    // Marks the back press as handled, so that it closes only the card and not the screen behind
    // it.
    return true;
  });
  return (
    <View style={styles.layer}>
      <Pressable accessible={false} tabIndex={-1} style={styles.backdrop} onPress={onClose} />
      <View
        ref={card}
        role="dialog"
        aria-modal
        aria-label={title}
        tabIndex={-1}
        style={styles.card}
      >
        <View style={styles.header}>
          <AppTextBoldSecondary>{title}</AppTextBoldSecondary>
          <AppTextBoldSecondary style={styles.value}>
            {currentValue.toFixed(1)}x
          </AppTextBoldSecondary>
        </View>
        <Slider
          value={currentValue}
          minimumValue={1}
          maximumValue={2}
          step={isWebBuild ? 0.1 : 0.01}
          accessibilityLabel={title}
          onValueChange={onValueChange}
        />
      </View>
    </View>
  );
}

const fill = { position: "absolute", top: 0, bottom: 0, left: 0, right: 0 } as const;
/** The height of the row of buttons, which stays visible. */
const BELOW_CARD = 120;

/**
 * The card ends 140 above the bottom, 20 of padding and 120 of margin. The row of buttons at its
 * minimum height of 110, with 20 of page padding, reaches up to 130. A taller row needs a larger
 * BELOW_CARD.
 */
const styles = StyleSheet.create({
  layer: { ...fill, alignItems: "center", justifyContent: "flex-end", padding: 20 },
  backdrop: fill,
  card: {
    width: "100%",
    maxWidth: 520,
    marginBottom: BELOW_CARD,
    paddingHorizontal: 16,
    paddingVertical: 14,
    borderWidth: 1,
    borderRadius: 18,
    borderColor: atomColors.N30Platinum,
    backgroundColor: atomColors.N10White,
    ...atomShadows.eight,
  },
  header: { flexDirection: "row", justifyContent: "space-between" },
  value: { color: atomColors.T80LMRTealDark },
});
