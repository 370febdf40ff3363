import type { FlatList } from "react-native";

/** The browser knows the end before the list has measured it: what is new never shows half of itself first. */
export function showEnd(list: FlatList | null): void {
  const frame = list?.getScrollableNode() as HTMLElement | undefined;
  if (frame) frame.scrollTop = frame.scrollHeight;
}
