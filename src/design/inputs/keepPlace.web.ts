/*
 * Takes the cursor's place at once but sets it in a timeout, after the running code: 12 with 5
 * lost signs gives 7.
 */
import type { TextInput } from "react-native";

export function keepPlace(field: TextInput | null, lostSigns: number): void {
  const area = field as HTMLTextAreaElement | null;
  if (!area || lostSigns <= 0) return;
  const place = area.selectionStart - lostSigns;
  setTimeout(() => area.setSelectionRange(place, place));
}
