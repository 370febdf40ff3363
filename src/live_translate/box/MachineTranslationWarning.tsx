import Lightbulb from "lucide-react-native/icons/lightbulb";
import { Pressable, StyleSheet } from "react-native";
import { AppTextSecondary } from "#/design/text/AppText";
import { MIN_PRESSABLE_SIZE } from "#/design/tokens/sizes";
import type { LiveTranslateRole } from "#/state/LiveTranslateRole";
import { useLanguageForRole, useTextForRole } from "./boxTexts";

interface MachineTranslationWarningProps {
  role: LiveTranslateRole;
  color: string;
  onPress?: () => void;
}

export function MachineTranslationWarning({
  role,
  color,
  onPress,
}: MachineTranslationWarningProps) {
  return (
    <Pressable
      role={onPress ? "button" : undefined}
      disabled={!onPress}
      onPress={onPress}
      style={({ pressed }) => [styles.line, pressed && styles.pressed]}
    >
      <Lightbulb width={18} height={18} color={color} style={styles.icon} />
      <AppTextSecondary
        language={useLanguageForRole("liveTranslate_machineTranslationWarningText", role)}
        fontSizeMultiplier={14 / 15}
        maxFontSizeMultiplier={1.4}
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
    minHeight: MIN_PRESSABLE_SIZE,
    paddingHorizontal: 16,
  },
  icon: { flexShrink: 0 },
  text: { flexShrink: 1 },
  pressed: { opacity: 0.72 },
});
