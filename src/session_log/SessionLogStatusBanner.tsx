/*
 * Draws a pressable strip while session logging is available but not enabled, and nothing
 * otherwise. Pressing it navigates to the session log's screen.
 */
import { useNavigation } from "@react-navigation/native";
import History from "lucide-react-native/icons/history";
import { Pressable, StyleSheet } from "react-native";
import { AppTextBoldSecondary } from "#/design/text/AppText";
import { atomColors } from "#/design/tokens/atomColors";
import { MIN_PRESSABLE_SIZE } from "#/design/tokens/sizes";
import type { AppNavigation } from "#/routes/params";
import { Routes } from "#/routes/routes";
import { useAppText } from "#/texts/appText";
import { useSessionLogging } from "./useSessionLogging";

/** Says that the session log is off, and leads to it. */
export function SessionLogStatusBanner() {
  const navigation = useNavigation<AppNavigation>();
  const { featureAvailable, enabled } = useSessionLogging();
  const text = useAppText("sessionLog_statusInactive");
  // This check comes after all hooks, because React needs the same hooks in the same order in each
  // render, also when the strip is hidden.
  if (!featureAvailable || enabled) return null;
  return (
    <Pressable
      role="button"
      onPress={() => navigation.navigate(Routes.SessionLog)}
      style={({ pressed }) => [styles.strip, pressed && styles.pressed]}
    >
      <History width={22} height={22} color={atomColors.N90EerieBlack} />
      <AppTextBoldSecondary fontSizeMultiplier={0.9} style={styles.text}>
        {text}
      </AppTextBoldSecondary>
    </Pressable>
  );
}

/**
 * The negative side margin lets the strip reach 20 points past its parent's content on either
 * side, so it relies on a parent with at least that much padding.
 */
const styles = StyleSheet.create({
  strip: {
    flexDirection: "row",
    alignItems: "center",
    justifyContent: "center",
    gap: 8,
    minHeight: MIN_PRESSABLE_SIZE,
    marginHorizontal: -20,
    marginBottom: 8,
    backgroundColor: atomColors.R10MistyRose,
  },
  pressed: { backgroundColor: atomColors.R20BabyBlush },
  text: { textDecorationLine: "underline" },
});
