import { useCallback, useEffect } from "react";
import { useSharedValue, withTiming } from "react-native-reanimated";
import { scheduleOnRN } from "react-native-worklets";
import { selectAccessibilityReduceMotion } from "#/state/accessibilitySection";
import { getStore } from "#/state/storeHandle";
import type { SideMenuState } from "./useSideMenu";

const DURATION_MS = 200;

/** How far the menu is open, from 0 to 1. Its changes don't render any component. */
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

  /**
   * Moves the menu to one end after a drag. `isOpen` alone doesn't: it stays the same when an open menu is dragged a
   * little.
   */
  const endDrag = (goal: 0 | 1) => {
    if (goal === 1) openMenu();
    else closeMenu();
    animateTo(goal);
  };
  return { progress, endDrag };
}
