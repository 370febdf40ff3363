import { useNavigation } from "@react-navigation/native";
import ScanSearch from "lucide-react-native/icons/scan-search";
import { Pressable, StyleSheet } from "react-native";
import { AppTextBoldSecondary } from "#/design/text/AppText";
import { atomColors } from "#/design/tokens/atomColors";
import { designSystemSizes, MIN_PRESSABLE_SIZE } from "#/design/tokens/sizes";
import { theme } from "#/design/tokens/theme";
import type { AppNavigation } from "#/routes/params";
import { Routes } from "#/routes/routes";
import { useAppText } from "#/texts/appText";

/** Opens the screen that hears which language a patient speaks. */
export function DetectLanguageListButton() {
  const navigation = useNavigation<AppNavigation>();
  const label = useAppText("detectLanguage_shortcutLabel");
  return (
    <Pressable
      role="button"
      aria-label={label}
      testID="language-detect"
      onPress={() => navigation.navigate(Routes.DetectLanguage)}
      style={({ pressed }) => [styles.button, pressed && styles.pressed]}
    >
      <ScanSearch width={24} height={24} color={theme.primary} style={styles.icon} />
      <AppTextBoldSecondary numberOfLines={2} adjustsFontSizeToFit style={styles.label}>
        {label}
      </AppTextBoldSecondary>
    </Pressable>
  );
}

const { gutter, spacing } = designSystemSizes.layout;

const styles = StyleSheet.create({
  button: {
    flexDirection: "row",
    alignItems: "center",
    gap: spacing,
    minHeight: MIN_PRESSABLE_SIZE + 8,
    marginHorizontal: gutter,
    marginTop: spacing,
    paddingVertical: 8,
    paddingHorizontal: 16,
    borderRadius: 12,
    backgroundColor: atomColors.T10MintCream,
  },
  pressed: { transform: [{ scale: 0.97 }] },
  icon: { flexShrink: 0 },
  label: { flexShrink: 1, color: theme.primary },
});
