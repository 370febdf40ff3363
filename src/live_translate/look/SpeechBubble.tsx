import { StyleSheet, View, type ViewProps } from "react-native";
import Animated from "react-native-reanimated";
import { TextSizeLimit } from "#/design/text/TextSizeLimit";
import { atomColors } from "#/design/tokens/atomColors";
import { atomTypography } from "#/design/tokens/atomTypography";
import { selectAccessibilityReduceMotion } from "#/state/accessibilitySection";
import { useAppSelector } from "#/state/storeAccess";
import type { ConversationBubblePalette } from "./bubblePalettes";

interface SpeechBubbleProps extends ViewProps {
  /** Start: the staff. End: the patient. Middle: an unknown speaker. */
  side: "start" | "end" | "middle";
  color: string;
}

/** The bubble of one turn in a conversation. */
export function SpeechBubble({ side, color, style, children, ...props }: SpeechBubbleProps) {
  const isStill = useAppSelector(selectAccessibilityReduceMotion);
  return (
    <Animated.View
      {...props}
      style={[
        styles.bubble,
        styles[side],
        !isStill && styles.recolouring,
        { backgroundColor: color },
        style,
      ]}
    >
      {/* Keeps a notice in the bubble no larger than its sentence. */}
      <TextSizeLimit value={bubbleText.largest}>{children}</TextSizeLimit>
    </Animated.View>
  );
}

/** The line between a sentence and its translation. */
export function BubbleDivider({
  palette,
  testID,
}: {
  palette: ConversationBubblePalette;
  testID?: string;
}) {
  return (
    <View testID={testID} style={[styles.divider, { backgroundColor: palette.dividerColor }]} />
  );
}

export const bubbleText = {
  size: 1.2,
  /** In larger text a question and its answer wouldn't fit on the screen together. */
  largest: 1.3,
  source: { color: atomColors.N100Black },
  translation: { color: atomColors.N90EerieBlack, fontWeight: atomTypography.weight.heavy800 },
} as const;

const styles = StyleSheet.create({
  bubble: {
    maxWidth: "85%",
    minWidth: 140,
    paddingHorizontal: 14,
    paddingTop: 12,
    borderRadius: 18,
  },
  recolouring: { transitionProperty: "backgroundColor", transitionDuration: 220 } as object,
  start: { alignSelf: "flex-start", borderBottomLeftRadius: 8 },
  end: { alignSelf: "flex-end", borderBottomRightRadius: 8 },
  middle: { alignSelf: "center" },
  divider: { height: 1, marginVertical: 8 },
});
