import { type RefObject, useLayoutEffect } from "react";
import type { View } from "react-native";

/** React Native's web layer would disable the button, and a disabled button loses the focus. */
export function useBusyState(button: RefObject<View | null>, isBusy: boolean) {
  useLayoutEffect(() => {
    const element = button.current as unknown as HTMLButtonElement | null;
    if (!isBusy || !element) return;
    element.setAttribute("aria-disabled", "true");
    return () => {
      if (!element.disabled) element.removeAttribute("aria-disabled");
    };
  });
  return isBusy ? { "aria-busy": true } : undefined;
}
