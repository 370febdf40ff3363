import { useEffect, useRef, type RefObject } from "react";
import type { View } from "react-native";

/** The focused element may have become inert. */
const isFocusLost = () =>
  document.activeElement === document.body || !!document.activeElement?.closest("[inert]");

/** When a view can be used again, focuses the control that had the focus last. */
export function useFocusAgain(view: RefObject<View | null>, isInReach: boolean): void {
  const last = useRef<HTMLElement>(undefined);
  useEffect(() => {
    const element = view.current as unknown as HTMLElement | null;
    const remember = ({ target }: FocusEvent) => {
      last.current = target as HTMLElement;
    };
    element?.addEventListener("focusin", remember);
    return () => element?.removeEventListener("focusin", remember);
  }, [view]);
  useEffect(() => {
    const control = last.current;
    // A field would bring up the keyboard.
    if (!isInReach || !control || control.matches("input, textarea")) return;
    const timer = setTimeout(() => {
      if (isFocusLost()) control.focus({ preventScroll: true });
    });
    return () => clearTimeout(timer);
  }, [view, isInReach]);
}
