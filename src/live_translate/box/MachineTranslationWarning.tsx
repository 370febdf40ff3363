/*
 * Shows a light bulb and a warning about machine translation, worded for the side that reads the
 * box. The role selects both the text and the language it is tagged with, and the color comes from
 * the surrounding box.
 */
import Lightbulb from "lucide-react-native/icons/lightbulb";
import { Pressable, StyleSheet } from "react-native";
import { AppTextSecondary } from "#/design/text/AppText";
import type { LiveTranslateRole } from "#/state/LiveTranslateRole";
import { useLanguageForRole, useTextForRole } from "./boxTexts";
import { useHintSizes } from "./useHintSizes";

interface MachineTranslationWarningProps {
  role: LiveTranslateRole;
  color: string;
  /**
   * Without a handler the row is disabled and has no button role, so it reads as plain text.
   */
  onPress?: () => void;
}

export function MachineTranslationWarning({
  role,
  color,
  onPress,
}: MachineTranslationWarningProps) {
  // The hooks called inside this JSX run on each render in a fixed order. Putting their elements
  // behind a condition would break that.
  return (
    <Pressable
      role={onPress ? "button" : undefined}
      disabled={!onPress}
      onPress={onPress}
      hitSlop={12}
      style={({ pressed }) => [styles.line, pressed && styles.pressed]}
    >
      <Lightbulb width={18} height={18} color={color} style={styles.icon} />
      <AppTextSecondary
        language={useLanguageForRole("liveTranslate_machineTranslationWarningText", role)}
        {...useHintSizes().warning}
        numberOfLines={3}
        style={[styles.text, { color }]}
      >
        {useTextForRole("liveTranslate_machineTranslationWarningText", role)}
      </AppTextSecondary>
    </Pressable>
  );
}

const styles = StyleSheet.create({
  line: {
    flexDirection: "row",
    alignItems: "center",
    gap: 8,
    paddingTop: 4,
    paddingBottom: 8,
    paddingHorizontal: 16,
  },
  icon: { flexShrink: 0 },
  text: { flexShrink: 1 },
  pressed: { opacity: 0.72 },
});
