/*
 * Draws one row of the side menu, an icon and a label, and calls the item's `onPress` for a press
 * anywhere on it.
 */
import { Pressable, StyleSheet, View } from "react-native";
import { insideRing } from "#/design/buttons/insideRing";
import { AppTextSecondary } from "#/design/text/AppText";
import { useMediaQueries } from "#/design/text/useMediaQueries";
import { atomColors } from "#/design/tokens/atomColors";
import { atomTypography } from "#/design/tokens/atomTypography";
import { designSystemSizes, MIN_PRESSABLE_SIZE } from "#/design/tokens/sizes";
import type { SideMenuItem } from "./useSideMenuItems";

export function SideMenuRow({ item }: { item: SideMenuItem }) {
  // `icon` is renamed because JSX takes a lower-case tag for a built-in element, not for a
  // variable.
  const { icon: Icon, iconSize = 24, label, accessibilityLabel, onPress } = item;
  // Picks the divisor of the font multiplier: 17 / 18 on a tablet, 17 / 15 elsewhere. Base sizes
  // of 18 and 15 would both come out at 17.
  const { isTablet } = useMediaQueries();
  return (
    <Pressable
      {...insideRing}
      role="button"
      aria-label={accessibilityLabel}
      testID={`side-menu-${item.key}`}
      onPress={onPress}
      style={({ pressed }) => [styles.row, pressed && styles.pressed]}
    >
      <View style={styles.icon}>
        <Icon width={iconSize} height={iconSize} color={atomColors.N90EerieBlack} />
      </View>
      <AppTextSecondary fontSizeMultiplier={17 / (isTablet ? 18 : 15)} style={styles.label}>
        {label}
      </AppTextSecondary>
    </Pressable>
  );
}

/**
 * An icon smaller than 24 is centred in its column. `flex: 1` gives the label the remaining width,
 * so a long one wraps inside the row.
 */
const styles = StyleSheet.create({
  row: {
    flexDirection: "row",
    alignItems: "center",
    gap: designSystemSizes.layout.spacing,
    minHeight: MIN_PRESSABLE_SIZE,
    paddingHorizontal: designSystemSizes.layout.gutter,
    paddingVertical: 13,
  },
  // The same width for all icons, so that the labels line up.
  icon: { width: 24, alignItems: "center" },
  pressed: { backgroundColor: atomColors.N20Cultured },
  label: {
    flex: 1,
    color: atomColors.N90EerieBlack,
    fontWeight: atomTypography.weight.medium500,
  },
});
