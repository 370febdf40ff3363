import type { BottomTabNavigationOptions } from "@react-navigation/bottom-tabs";
import { Pressable, StyleSheet } from "react-native";
import { insideRing } from "#/design/buttons/insideRing";
import { AppTextBoldSecondary } from "#/design/text/AppText";
import { useMediaQueries } from "#/design/text/useMediaQueries";
import { atomColors } from "#/design/tokens/atomColors";
import { atomTypography } from "#/design/tokens/atomTypography";
import { tabBarSizes } from "#/design/tokens/sizes";
import { theme } from "#/design/tokens/theme";

interface TabButtonProps {
  name: string;
  options: BottomTabNavigationOptions;
  isFocused: boolean;
  onPress: () => void;
}

export function TabButton({ name, options, isFocused, onPress }: TabButtonProps) {
  const { tabBarIcon, tabBarLabel, title } = options;
  const { isLowScreen } = useMediaQueries();
  const label = tabBarLabel ?? title ?? name;
  const text = typeof label === "string" ? label : undefined;
  const color = isFocused ? atomColors.N90EerieBlack : theme.text.pale;
  // Marks the current tab for screen readers in browsers. React Native's types lack it.
  const current = { "aria-current": isFocused ? "page" : undefined } as object;
  return (
    <Pressable
      {...current}
      {...insideRing}
      role="button"
      aria-label={text ?? title ?? name}
      aria-selected={isFocused}
      testID={`tab-${name}`}
      onPress={onPress}
      style={[styles.button, isLowScreen && styles.inLine]}
    >
      {tabBarIcon?.({ focused: isFocused, color, size: tabBarSizes.iconSize })}
      {text !== undefined && (
        <AppTextBoldSecondary
          fontSizeMultiplier={atomTypography.sizeMultipliers.tabBarText}
          maxFontSizeMultiplier={tabBarSizes.largestLabel}
          numberOfLines={1}
          adjustsFontSizeToFit
          style={[isLowScreen ? styles.beside : styles.label, { color }]}
        >
          {text}
        </AppTextBoldSecondary>
      )}
    </Pressable>
  );
}

const styles = StyleSheet.create({
  button: {
    flex: 1,
    minWidth: 0,
    alignItems: "center",
    justifyContent: "center",
    gap: tabBarSizes.spacing,
    paddingTop: tabBarSizes.topPadding,
    paddingHorizontal: 4,
    borderRadius: 12,
  },
  inLine: { flexDirection: "row", paddingTop: 0 },
  beside: { flexShrink: 1 },
  label: { width: "100%", textAlign: "center" },
});
