import { startTransition, useEffect, useState } from "react";
import { useAnimatedStyle, useSharedValue, withTiming } from "react-native-reanimated";
import { scheduleOnRN } from "react-native-worklets";
import {
  type LibraryDisplayMode,
  selectLibraryDisplayMode,
} from "#/discovery/personalizationSection";
import { selectAccessibilityReduceMotion } from "#/state/accessibilitySection";
import { useAppSelector } from "#/state/storeAccess";

const FADE_MS = 200;

/** Fades the library out, draws it in the other mode, and fades it in again. */
export function useDisplayedMode(isReady: boolean, onSwitched: () => void) {
  const wanted = useAppSelector(selectLibraryDisplayMode);
  const reduceMotion = useAppSelector(selectAccessibilityReduceMotion);
  const [displayed, setDisplayed] = useState(wanted);
  const [laidOut, setLaidOut] = useState<LibraryDisplayMode>();
  const isSettled = isReady && laidOut === displayed;
  const isSwitching = displayed !== wanted;

  const opacity = useSharedValue(0);
  useEffect(() => {
    let isCurrent = true;
    const change = () => {
      if (!isCurrent) return;
      startTransition(() => setDisplayed(wanted));
      onSwitched();
    };
    const duration = reduceMotion ? 0 : FADE_MS;
    if (isSwitching && (!isReady || reduceMotion)) change();
    else if (isSwitching)
      opacity.set(
        withTiming(0, { duration }, (isFinished) => {
          "worklet";
          if (isFinished) scheduleOnRN(change);
        }),
      );
    else if (isSettled) opacity.set(withTiming(1, { duration }));
    return () => {
      isCurrent = false;
    };
  }, [isReady, isSettled, isSwitching, onSwitched, opacity, reduceMotion, wanted]);

  return {
    displayed,
    isSettled: isSettled && !isSwitching,
    fade: useAnimatedStyle(() => ({ opacity: opacity.get() })),
    /** To be called when the content has been drawn in this mode. */
    onLaidOut: () => setLaidOut(displayed),
  };
}
