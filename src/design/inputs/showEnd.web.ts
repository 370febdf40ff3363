import type { TextInput } from "react-native";

export function showEnd(field: TextInput | null, _text: string): void {
  const area = field as HTMLTextAreaElement | null;
  if (area) area.scrollTop = area.scrollHeight;
}
