import { useSafeAreaInsets } from "react-native-safe-area-context";
import { isWebBuild } from "#/platform/target";
import { atomTypography } from "#/design/tokens/atomTypography";
import { tabBarSizes } from "#/design/tokens/sizes";
import { useMediaQueries } from "#/design/text/useMediaQueries";
import { useScaledFontSize } from "#/design/text/useScaledFontSize";

export function useTabBarHeight(): number {
  const { isTablet } = useMediaQueries();
  const { bottom } = useSafeAreaInsets();
  const { topPadding, iconSize, spacing, largestLabel } = tabBarSizes;
  const { lineHeight } = useScaledFontSize(atomTypography.sizeMultipliers.tabBarText, largestLabel);
  return topPadding + iconSize + spacing + lineHeight + bottom + (isTablet || isWebBuild ? 20 : 0);
}
