import type { TextInput } from "react-native";

/** Scrolls to the last words and puts the cursor behind them. */
export function showEnd(field: TextInput | null, text: string): void {
  field?.setSelection(text.length, text.length);
}
