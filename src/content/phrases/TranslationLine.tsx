import type { ReactNode } from "react";
import { Pressable, StyleSheet } from "react-native";
import { Announced } from "#/design/announcements/Announced";
import { AppTextBoldPrimary } from "#/design/text/AppText";
import { designSystemSizes } from "#/design/tokens/sizes";
import { selectTargetLanguage } from "#/state/settingsSection";
import { useAppSelector } from "#/state/storeAccess";

interface TranslationLineProps {
  children: ReactNode;
  /** Called for a press anywhere on the line, like the button at its end. */
  onPress?: () => void;
}

/** The patient's sentence with its play button. */
export function TranslationLine({ children, onPress }: TranslationLineProps) {
  return (
    // For fingers only: screen readers and keyboards have the button inside.
    <Pressable
      accessible={false}
      focusable={false}
      tabIndex={-1}
      // Never disabled: that would count for the buttons inside too.
      onPress={onPress}
      style={styles.line}
    >
      {children}
    </Pressable>
  );
}

interface TranslationTextProps {
  children: string;
  color: string;
  /** False for the app's own messages that replace a translation. */
  isForPatient?: boolean;
  /** Read out by screen readers, since it has no voice of its own. */
  isAnnounced?: boolean;
}

export function TranslationText({
  children,
  color,
  isForPatient = true,
  isAnnounced = !isForPatient,
}: TranslationTextProps) {
  const culture = useAppSelector(selectTargetLanguage)?.languageCode;
  const text = (
    <AppTextBoldPrimary
      language={isForPatient ? culture : undefined}
      fontSizeMultiplier={isForPatient ? 1.4 : 1}
      selectable={false}
      style={[!isAnnounced && styles.text, { color }]}
    >
      {children}
    </AppTextBoldPrimary>
  );
  return isAnnounced ? (
    <Announced text={children} isUrgent style={styles.text}>
      {text}
    </Announced>
  ) : (
    text
  );
}

const styles = StyleSheet.create({
  line: {
    flexDirection: "row",
    alignItems: "center",
    gap: 12,
    minHeight: 56,
    paddingHorizontal: designSystemSizes.layout.gutter,
    paddingVertical: 4,
    cursor: "auto",
  },
  text: { flex: 1 },
});
