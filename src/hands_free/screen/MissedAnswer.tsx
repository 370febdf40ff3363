import { StyleSheet } from "react-native";
import { AppTextBoldSecondary } from "#/design/text/AppText";
import { atomColors } from "#/design/tokens/atomColors";
import { designSystemSizes, pageColumn } from "#/design/tokens/sizes";
import { useWatched } from "#/platform/Watched";
import { useOwnText } from "#/texts/ownTexts";
import type { ConversationControls } from "../conversationState";

/** Stands until somebody is heard again. */
export function MissedAnswer({ conversation }: { conversation: ConversationControls }) {
  const hasMissedAnswer = useWatched(conversation.state, (now) => now.hasMissedAnswer);
  const text = useOwnText("notHeard");
  return hasMissedAnswer ? (
    <AppTextBoldSecondary role="status" maxFontSizeMultiplier={1.3} style={styles.text}>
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
