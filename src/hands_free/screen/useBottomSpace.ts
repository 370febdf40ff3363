import { useState } from "react";
import type { ViewStyle } from "react-native";
import { useSafeAreaInsets } from "react-native-safe-area-context";
import { selectAccessibilityReduceMotion } from "#/state/accessibilitySection";
import { useAppSelector } from "#/state/storeAccess";

/** The space that the system takes below the screen. When it shrinks, the screen eases into it. */
export function useBottomSpace(): ViewStyle {
  const { bottom } = useSafeAreaInsets();
  const isStill = useAppSelector(selectAccessibilityReduceMotion);
  const [space, setSpace] = useState({ bottom, isSmaller: false });
  if (bottom !== space.bottom) setSpace({ bottom, isSmaller: bottom < space.bottom });
  return {
    paddingBottom: bottom,
    transitionProperty: "paddingBottom",
    transitionDuration: space.isSmaller && !isStill ? 300 : 0,
    transitionTimingFunction: "ease-out",
  } as object;
}
