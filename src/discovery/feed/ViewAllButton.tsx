import { Pressable, StyleSheet } from "react-native";
import { AppTextBoldSecondary } from "#/design/text/AppText";
import { MIN_PRESSABLE_SIZE } from "#/design/tokens/sizes";
import { theme } from "#/design/tokens/theme";
import { useAppText } from "#/texts/appText";
import { useOpenDiscoveryScreen } from "../useOpenDiscoveryScreen";

interface ViewAllButtonProps {
  /** The screen with the complete list. */
  screen: "WhatsNew" | "SquareCardCarousel" | "RecentlyUsed";
}

/** The button beside a section's title, which opens the complete list. */
export function ViewAllButton({ screen }: ViewAllButtonProps) {
  const openScreen = useOpenDiscoveryScreen();
  const label = useAppText("viewAll");
  return (
    <Pressable
      role="button"
      aria-label={label}
      onPress={() => openScreen(screen)}
      style={({ pressed }) => [styles.button, pressed && styles.pressed]}
    >
      <AppTextBoldSecondary fontSizeMultiplier={0.85} style={styles.text}>
        {label}
      </AppTextBoldSecondary>
    </Pressable>
  );
}

const styles = StyleSheet.create({
  button: {
    minWidth: MIN_PRESSABLE_SIZE,
    minHeight: MIN_PRESSABLE_SIZE,
    alignItems: "flex-end",
    justifyContent: "center",
  },
  pressed: { opacity: 0.6 },
  text: { color: theme.primary },
});
