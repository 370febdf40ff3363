import type { StackNavigationOptions } from "@react-navigation/stack";
import { selectAccessibilityReduceMotion } from "#/state/accessibilitySection";
import { useAppSelector } from "#/state/storeAccess";
import { isWebBuild } from "#/platform/target";
import { movements } from "./movements";

type Transition = Pick<StackNavigationOptions, "animation">;

const none: Transition = { animation: "none" };
const calm: Transition = { animation: "fade_from_bottom" };
const over: Transition = { animation: movements.over };
const push: Transition = { animation: movements.next };

/** The animations of new screens: "stack" for those over the tabs, "push" for the next step of a task. */
export function useTransitions(): Record<"stack" | "push", Transition> {
  const reduceMotion = useAppSelector(selectAccessibilityReduceMotion);
  if (isWebBuild) return { stack: none, push: none };
  if (reduceMotion) return { stack: calm, push: calm };
  return { stack: over, push };
}

export const useDefaultTransition = () => useTransitions().push;
