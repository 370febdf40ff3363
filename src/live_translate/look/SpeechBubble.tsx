import { StyleSheet, View, type ViewProps } from "react-native";
import Animated from "react-native-reanimated";
import { TextSizeLimit } from "#/design/text/TextSizeLimit";
import { atomColors } from "#/design/tokens/atomColors";
import { atomTypography } from "#/design/tokens/atomTypography";
import { selectAccessibilityReduceMotion } from "#/state/accessibilitySection";
import { useAppSelector } from "#/state/storeAccess";
import type { ConversationBubblePalette } from "./bubblePalettes";

interface SpeechBubbleProps extends ViewProps {
  /** Whose words they are: at the start the staff's, at the end the patient's, in the middle nobody knows. */
  side: "start" | "end" | "middle";
  color: string;
}

/** What somebody said in a conversation, with what it means. */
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
      {/* A notice beside a sentence is never larger than the sentence. */}
      <TextSizeLimit value={bubbleText.largest}>{children}</TextSizeLimit>
    </Animated.View>
  );
}

/** Between what was said and what it means. */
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
  /** Beyond it a sentence would no longer fit the screen beside the one that it answers. */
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
