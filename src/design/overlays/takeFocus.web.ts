import type { View } from "react-native";

/** Lets those who work without a mouse go on from this control, now that the one they used has gone. */
export function takeFocus(control: View | null): void {
  if (document.activeElement === document.body)
    (control as unknown as HTMLElement | null)?.focus({ preventScroll: true });
}
