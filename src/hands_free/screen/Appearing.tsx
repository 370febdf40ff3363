import type { ReactNode } from "react";
import Animated from "react-native-reanimated";
import { selectAccessibilityReduceMotion } from "#/state/accessibilitySection";
import { useAppSelector } from "#/state/storeAccess";

interface AppearingProps {
  ms: number;
  /** Starts this many points lower. */
  rise?: number;
  children: ReactNode;
}

/** Fades in, but disappears at once. */
export function Appearing({ ms, rise = 0, children }: AppearingProps) {
  const isStill = useAppSelector(selectAccessibilityReduceMotion);
  const appearing = {
    animationName: { from: { opacity: 0, transform: [{ translateY: rise }] } },
    animationDuration: ms,
    animationTimingFunction: "ease-out",
  } as object;
  return <Animated.View style={[{ flexGrow: 1 }, !isStill && appearing]}>{children}</Animated.View>;
}
