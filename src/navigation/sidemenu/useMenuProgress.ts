import { useCallback, useEffect } from "react";
import { useSharedValue, withTiming } from "react-native-reanimated";
import { scheduleOnRN } from "react-native-worklets";
import { selectAccessibilityReduceMotion } from "#/state/accessibilitySection";
import { getStore } from "#/state/storeHandle";
import type { SideMenuState } from "./useSideMenu";

const DURATION_MS = 200;

/** 0 closed, 1 open. Read and moved without drawing any view anew. */
export function useMenuProgress({ isOpen, openMenu, closeMenu, onOutOfSight }: SideMenuState) {
  const progress = useSharedValue(0);
  const animateTo = useCallback(
    (goal: 0 | 1) => {
      const reduceMotion = selectAccessibilityReduceMotion(getStore().getState());
      progress.set(
        withTiming(goal, { duration: reduceMotion ? 0 : DURATION_MS }, (finished) => {
          "worklet";
          if (finished && goal === 0) scheduleOnRN(onOutOfSight);
        }),
      );
    },
    [progress, onOutOfSight],
  );
  useEffect(() => animateTo(isOpen ? 1 : 0), [isOpen, animateTo]);

  /** Ends a drag, which may have left an open menu somewhere in between. */
  const letGo = (goal: 0 | 1) => {
    if (goal === 1) openMenu();
    else closeMenu();
    animateTo(goal);
  };
  return { progress, letGo };
}
