import type { FlatList } from "react-native";

/** Scrolls a list to its end at once. */
export function showEnd(list: FlatList | null): void {
  list?.scrollToEnd({ animated: false });
}
