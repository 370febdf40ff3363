/*
 * Shows the current service mode as a pill with a chevron and reports presses; it neither lists
 * the modes nor changes one itself.
 */
import { Pressable, StyleSheet } from "react-native";
import { FilledChevronDown } from "#/design/buttons/FilledChevronDown";
import { AppTextBoldSecondary } from "#/design/text/AppText";
import { atomColors } from "#/design/tokens/atomColors";
import type { LinguisticMode } from "#/offline/contract/labSettings";
import { SERVICE_MODE, serviceModes } from "./serviceModes";

interface ServiceModeButtonProps {
  mode: LinguisticMode;
  disabled: boolean;
  onPress: () => void;
}

/**
 * The accessible label names both the setting and its value, as in "Service mode: Translate",
 * since the visible text is the value alone. When enabled, aria-disabled is left undefined instead
 * of false. Disabling greys the text and the chevron as well as blocking the press.
 */
export function ServiceModeButton({ mode, disabled, onPress }: ServiceModeButtonProps) {
  return (
    <Pressable
      role="button"
      aria-label={`${SERVICE_MODE}: ${serviceModes[mode]}`}
      aria-disabled={disabled || undefined}
      disabled={disabled}
      onPress={onPress}
      style={({ pressed }) => [styles.pill, pressed && styles.pressed]}
    >
      <AppTextBoldSecondary
        language="en"
        numberOfLines={1}
        maxFontSizeMultiplier={1.5}
        style={disabled && styles.disabled}
      >
        {serviceModes[mode]}
      </AppTextBoldSecondary>
      <FilledChevronDown
        size={18}
        backgroundColor={atomColors.N10White}
        foregroundColor={disabled ? atomColors.N60SpanishGray : atomColors.N80Jet}
      />
    </Pressable>
  );
}

/**
 * The minimum height lets the pill grow with enlarged text, which is held to one line and 1.5
 * times its size.
 */
const styles = StyleSheet.create({
  pill: {
    minHeight: 40,
    marginVertical: 4,
    flexDirection: "row",
    alignItems: "center",
    gap: 8,
    paddingLeft: 16,
    paddingRight: 10,
    borderRadius: 24,
    backgroundColor: atomColors.N20Cultured,
  },
  pressed: { backgroundColor: atomColors.N30Platinum },
  disabled: { color: atomColors.N60SpanishGray },
});
