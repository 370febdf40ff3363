import { useSafeAreaInsets } from "react-native-safe-area-context";
import { isWebBuild } from "#/platform/target";
import { atomTypography } from "#/design/tokens/atomTypography";
import { MIN_PRESSABLE_SIZE, tabBarSizes } from "#/design/tokens/sizes";
import { useMediaQueries } from "#/design/text/useMediaQueries";
import { useScaledFontSize } from "#/design/text/useScaledFontSize";

export function useTabBarHeight(): number {
  const { isTablet, isLowScreen } = useMediaQueries();
  const { bottom } = useSafeAreaInsets();
  const { topPadding, iconSize, spacing, largestLabel } = tabBarSizes;
  const { lineHeight } = useScaledFontSize(atomTypography.sizeMultipliers.tabBarText, largestLabel);
  // Beside its icon a label takes no height from a phone that lies on its side.
  if (isLowScreen) return MIN_PRESSABLE_SIZE + bottom;
  return topPadding + iconSize + spacing + lineHeight + bottom + (isTablet || isWebBuild ? 20 : 0);
}
