import { StyleSheet } from "react-native";
import { AppTextBoldSecondary } from "#/design/text/AppText";
import { atomColors } from "#/design/tokens/atomColors";
import { designSystemSizes, pageColumn } from "#/design/tokens/sizes";
import { useWatched } from "#/platform/Watched";
import { useOwnText } from "#/texts/ownTexts";
import type { ConversationControls } from "../conversationState";

/**
 * Shown until the next sentence is heard. Screen readers don't announce it, since the microphone would hear them; a
 * cue plays instead.
 */
export function MissedAnswer({ conversation }: { conversation: ConversationControls }) {
  const hasMissedAnswer = useWatched(conversation.state, (now) => now.hasMissedAnswer);
  const text = useOwnText("notHeard");
  return hasMissedAnswer ? (
    <AppTextBoldSecondary maxFontSizeMultiplier={1.3} style={styles.text}>
      {text}
    </AppTextBoldSecondary>
  ) : null;
}

const styles = StyleSheet.create({
  text: {
    ...pageColumn,
    paddingHorizontal: designSystemSizes.layout.gutter,
    paddingBottom: 12,
    textAlign: "center",
    color: atomColors.R80LmrRedDark,
  },
});
