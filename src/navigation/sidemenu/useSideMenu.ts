import { useCallback, useMemo, useRef, useState } from "react";
import { useSharedValue, withTiming, type SharedValue } from "react-native-reanimated";
import { scheduleOnRN } from "react-native-worklets";
import { selectAccessibilityReduceMotion } from "#/core/state/accessibilitySection";
import { getStore } from "#/core/state/storeHandle";
import { keyboard } from "#/platform/keyboard";

const DURATION_MS = 200;

export interface SideMenu {
  isMenuVisible: boolean;
  openMenu: () => void;
  closeMenu: () => void;
  /** 0 closed, 1 open. Read and moved without drawing any view anew. */
  progress: SharedValue<number>;
}

export function useSideMenu(): SideMenu {
  const progress = useSharedValue(0);
  const [isMenuVisible, setIsMenuVisible] = useState(false);
  // Screens close the menu whenever they lose the focus; mostly there is nothing to close.
  const isMounted = useRef(false);

  const animateTo = useCallback(
    (goal: 0 | 1) => {
      const unmount = () => {
        isMounted.current = false;
        setIsMenuVisible(false);
      };
      const reduceMotion = selectAccessibilityReduceMotion(getStore().getState());
      progress.set(
        withTiming(goal, { duration: reduceMotion ? 0 : DURATION_MS }, (finished) => {
          "worklet";
          if (finished && goal === 0) scheduleOnRN(unmount);
        }),
      );
    },
    [progress],
  );

  const openMenu = useCallback(() => {
    keyboard.dismiss();
    isMounted.current = true;
    setIsMenuVisible(true);
    animateTo(1);
  }, [animateTo]);

  const closeMenu = useCallback(() => {
    if (isMounted.current) animateTo(0);
  }, [animateTo]);

  return useMemo(
    () => ({ isMenuVisible, openMenu, closeMenu, progress }),
    [isMenuVisible, openMenu, closeMenu, progress],
  );
}
