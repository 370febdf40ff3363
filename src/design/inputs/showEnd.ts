import type { TextInput } from "react-native";

/** Scrolls to the last words of a long text that is being written by itself. */
export function showEnd(field: TextInput | null, text: string): void {
  field?.setSelection(text.length, text.length);
}
