/*
 * Turns an optional text key into a centred red message that is announced as urgent.
 */
import { StyleSheet } from "react-native";
import { Announced } from "#/design/announcements/Announced";
import { FormAnswer } from "#/design/page/FormScrollView";
import { AppTextSecondary } from "#/design/text/AppText";
import { atomColors } from "#/design/tokens/atomColors";
import { useAppText } from "#/texts/appText";
import type { AppTextKey } from "#/texts/AppTextKey";

/** Says under a button why its request came to nothing. */
export function ErrorText({ messageKey }: { messageKey?: AppTextKey }) {
  const text = useAppText(messageKey);
  // Without a text, FormAnswer isn't mounted either. A new message therefore mounts one whose last
  // height is 0, so its first layout counts as growth and scrolls it into view.
  if (!text) return null;
  return (
    <FormAnswer>
      <Announced text={text} isUrgent>
        <AppTextSecondary style={styles.text}>{text}</AppTextSecondary>
      </Announced>
    </FormAnswer>
  );
}

const styles = StyleSheet.create({
  text: { textAlign: "center", color: atomColors.R80LmrRedDark },
});
