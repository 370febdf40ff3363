import { useCallback, useEffect, useRef } from "react";
import { useTabBarTransition } from "./TabBarTransition";

/** Keeps the tab bar out of the keyboard's way while a field is about to be, or is, typed in. */
export function useKeyboardPreparation() {
  const transition = useTabBarTransition();
  const pending = useRef<(() => void) | null>(null);

  const cancelKeyboardPreparation = useCallback(() => {
    const release = pending.current;
    pending.current = null;
    release?.();
  }, []);

  const prepareForKeyboard = useCallback(() => {
    const previous = pending.current;
    // The new one first: in between, the tab bar would flash up.
    pending.current = transition.prepareForKeyboard();
    previous?.();
  }, [transition]);

  useEffect(() => cancelKeyboardPreparation, [cancelKeyboardPreparation]);

  return { prepareForKeyboard, cancelKeyboardPreparation };
}
