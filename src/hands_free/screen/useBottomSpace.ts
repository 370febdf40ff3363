import { useState } from "react";
import type { ViewStyle } from "react-native";
import { useSafeAreaInsets } from "react-native-safe-area-context";
import { selectAccessibilityReduceMotion } from "#/state/accessibilitySection";
import { useAppSelector } from "#/state/storeAccess";

/** Padding for the bottom safe area. When that shrinks, so does the padding, smoothly. */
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
