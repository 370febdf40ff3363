/*
 * Sets the cursor first and then scrolls, since a selection set by code needn't scroll the area.
 */
import type { TextInput } from "react-native";

export function showEnd(field: TextInput | null, text: string): void {
  const area = field as HTMLTextAreaElement | null;
  if (!area) return;
  area.setSelectionRange(text.length, text.length);
  area.scrollTop = area.scrollHeight;
}
