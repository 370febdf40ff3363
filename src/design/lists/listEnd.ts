import type { FlatList } from "react-native";

/** Scrolls a list to its end at once. */
export function showEnd(list: FlatList | null): void {
  list?.scrollToEnd({ animated: false });
}

/** Tells of wheels and keys that scroll. Fingers are told by the list itself. */
export const watchWheel = (_list: FlatList | null, _onTurn: () => void) => () => {};
