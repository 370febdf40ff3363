import { useCallback, useEffect, useMemo, useRef, useState } from "react";
import { Animated } from "react-native";
import { selectAccessibilityReduceMotion } from "#/state/accessibilitySection";
import { getStore } from "#/state/storeHandle";
import type { TabBarTransition } from "#/design/tabbar/TabBarTransition";
import { keyboard } from "#/platform/keyboard";
import { target } from "#/platform/target";

const DURATION_MS = 150;
const isAndroid = target === "android";

export interface TabBarHandle {
  hide: TabBarTransition["hideTabBarBeforeNavigation"];
  show: TabBarTransition["showTabBar"];
  prepareForKeyboard: TabBarTransition["prepareForKeyboard"];
}

/** Android moves the whole screen above its keyboard, including the tab bar, so the bar is hidden meanwhile. */
function useKeyboardOnAndroid() {
  const [isKeyboardVisible, setKeyboardVisible] = useState(() => isAndroid && keyboard.isVisible());
  const [isPreparing, setIsPreparing] = useState(false);
  const preparation = useRef<symbol | undefined>(undefined);

  useEffect(() => {
    if (!isAndroid) return undefined;
    const settle = (isVisible: boolean) => {
      preparation.current = undefined;
      setIsPreparing(false);
      setKeyboardVisible(isVisible);
    };
    return keyboard.subscribe({
      onDidShow: () => settle(true),
      onDidHide: () => settle(false),
    });
  }, []);

  const prepareForKeyboard = useCallback(() => {
    if (!isAndroid) return () => {};
    const token = Symbol("keyboard");
    preparation.current = token;
    setIsPreparing(true);
    return () => {
      if (preparation.current !== token) return;
      preparation.current = undefined;
      setIsPreparing(false);
    };
  }, []);

  return { isKeyboardVisible, isPreparing, prepareForKeyboard };
}

/** `shown` is animated from 0 (hidden) to 1. */
export function useTabBarMovement(isHiddenByRoute: boolean) {
  const [shown] = useState(() => new Animated.Value(1));
  const [isHidden, setIsHidden] = useState(false);
  const { isKeyboardVisible, isPreparing, prepareForKeyboard } = useKeyboardOnAndroid();

  const handle = useMemo((): TabBarHandle => {
    const animateTo = (goal: 0 | 1) =>
      new Promise<void>((resolve) => {
        // The screen above changes its height, which the native driver can't animate.
        const duration = selectAccessibilityReduceMotion(getStore().getState()) ? 0 : DURATION_MS;
        const move = { toValue: goal, duration, useNativeDriver: false };
        Animated.timing(shown, move).start(() => resolve());
      });
    return {
      hide: () => {
        setIsHidden(true);
        return animateTo(0);
      },
      show: () => {
        setIsHidden(false);
        void animateTo(1);
      },
      prepareForKeyboard,
    };
  }, [shown, prepareForKeyboard]);

  // A bar that was hidden before opening such a route is shown again when the user returns.
  const [wasHiddenByRoute, setWasHiddenByRoute] = useState(isHiddenByRoute);
  if (wasHiddenByRoute !== isHiddenByRoute) {
    setWasHiddenByRoute(isHiddenByRoute);
    setIsHidden(false);
  }
  useEffect(() => {
    shown.stopAnimation();
    shown.setValue(1);
    return () => shown.stopAnimation();
  }, [shown, isHiddenByRoute]);

  return {
    handle,
    shown,
    isDrawn: !isHiddenByRoute && !isKeyboardVisible,
    isTransparent: isPreparing,
    isOutOfReach: isHidden || isPreparing,
  };
}
