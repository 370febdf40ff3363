import type { View } from "react-native";

/** Focuses this control, after the one in use has gone. */
export function takeFocus(control: View | null): void {
  if (document.activeElement === document.body)
    (control as unknown as HTMLElement | null)?.focus({ preventScroll: true });
}
