import type { StackNavigationOptions } from "@react-navigation/stack";
import { selectAccessibilityReduceMotion } from "#/state/accessibilitySection";
import { useAppSelector } from "#/state/storeAccess";
import { isWebBuild } from "#/platform/target";

type Transition = Pick<StackNavigationOptions, "animation">;

const none: Transition = { animation: "none" };
const calm: Transition = { animation: "fade_from_bottom" };
const fromCentre: Transition = { animation: "scale_from_center" };
const push: Transition = { animation: "default" };

/** How screens come in: "stack" for what lies over the tabs, "push" for the next step of something. */
export function useTransitions(): Record<"stack" | "push", Transition> {
  const reduceMotion = useAppSelector(selectAccessibilityReduceMotion);
  if (isWebBuild) return { stack: none, push: none };
  if (reduceMotion) return { stack: calm, push: calm };
  return { stack: fromCentre, push };
}

export const useDefaultTransition = () => useTransitions().push;
