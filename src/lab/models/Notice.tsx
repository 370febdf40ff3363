/*
 * Turns an error code into a highlighted text that is also announced as urgent; `NoticeText` gives
 * the same look without the announcement.
 */
import { StyleSheet } from "react-native";
import { Announced } from "#/design/announcements/Announced";
import { AppTextSecondary, type AppTextProps } from "#/design/text/AppText";
import { atomColors } from "#/design/tokens/atomColors";
import { hasOfflineText } from "#/offline/texts/offlineEnglish";
import { useOfflineText } from "#/offline/texts/useOfflineText";

/** Tells what doesn't work, in the words that stand for the code. */
export function Notice({ code, count = 0 }: { code: string | undefined; count?: number }) {
  const text = useOfflineText();
  // Undefined and codes without a text of their own show nothing, so callers can pass an optional
  // error unchecked.
  if (!hasOfflineText(code)) return null;
  const told = text(code, { count });
  return (
    <Announced text={told} isUrgent>
      <NoticeText>{told}</NoticeText>
    </Announced>
  );
}

/**
 * `style` follows the spread, so a style passed by the caller is replaced.
 */
export const NoticeText = (props: AppTextProps) => (
  <AppTextSecondary {...props} style={styles.notice} />
);

const styles = StyleSheet.create({
  notice: {
    padding: 12,
    borderRadius: 8,
    color: atomColors.R90Carnelian,
    backgroundColor: atomColors.R10MistyRose,
  },
});
