import type { FlatList } from "react-native";

const frameOf = (list: FlatList | null) => list?.getScrollableNode() as HTMLElement | undefined;

/** The browser knows the end before the list has measured it: what is new never shows half of itself first. */
export function showEnd(list: FlatList | null): void {
  const frame = frameOf(list);
  if (frame) frame.scrollTop = frame.scrollHeight;
}

export function watchWheel(list: FlatList | null, onTurn: () => void): () => void {
  const frame = frameOf(list);
  const kinds = ["wheel", "touchmove", "keydown"];
  for (const kind of kinds) frame?.addEventListener(kind, onTurn, { passive: true });
  return () => {
    for (const kind of kinds) frame?.removeEventListener(kind, onTurn);
  };
}
