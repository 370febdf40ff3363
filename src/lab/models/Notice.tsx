import { StyleSheet } from "react-native";
import { AppTextSecondary, type AppTextProps } from "#/design/text/AppText";
import { atomColors } from "#/design/tokens/atomColors";
import { hasOfflineText } from "#/offline/texts/offlineEnglish";
import { useOfflineText } from "#/offline/texts/useOfflineText";

/** Tells what doesn't work, in the words that stand for the code. */
export function Notice({ code, count = 0 }: { code: string | undefined; count?: number }) {
  const text = useOfflineText();
  if (!hasOfflineText(code)) return null;
  return <NoticeText role="alert">{text(code, { count })}</NoticeText>;
}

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
