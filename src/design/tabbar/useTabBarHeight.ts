import { useSafeAreaInsets } from "react-native-safe-area-context";
import { isWebBuild } from "#/platform/target";
import { atomTypography } from "#/design/tokens/atoms";
import { tabBarSizes } from "#/design/tokens/sizes";
import { useMediaQueries } from "#/design/text/useMediaQueries";
import { useScaledFontSize } from "#/design/text/useScaledFontSize";

export function useTabBarHeight(): number {
  const { isTablet } = useMediaQueries();
  const { lineHeight } = useScaledFontSize(atomTypography.sizeMultipliers.tabBarText);
  const { bottom } = useSafeAreaInsets();
  const { topPadding, iconSize, spacing } = tabBarSizes;
  return topPadding + iconSize + spacing + lineHeight + bottom + (isTablet || isWebBuild ? 20 : 0);
}
