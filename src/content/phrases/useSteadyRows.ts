import type { FlashListRef } from "@shopify/flash-list";
import { type RefObject, useMemo } from "react";

type ListRef<Item> = RefObject<FlashListRef<Item> | null>;

function createSteadyRows<Item>(list: ListRef<Item>) {
  let kept: { index: number; y: number } | undefined;
  const keep = (index: number | undefined) => {
    const y = index === undefined ? undefined : list.current?.getLayout(index)?.y;
    kept = index === undefined || y === undefined ? undefined : { index, y };
  };
  return {
    keepRow: keep,
    /** For `onScroll`. */
    keepFirstRow: () => keep(list.current?.getFirstVisibleIndex()),
    /** For other rows. */
    forget: () => keep(undefined),
    onCommitLayoutEffect: () => {
      const y = kept && list.current?.getLayout(kept.index)?.y;
      if (!kept || !list.current || y === undefined || y === kept.y) return;
      const offset = list.current.getAbsoluteLastScrollOffset() + y - kept.y;
      kept.y = y;
      list.current.scrollToOffset({ offset: Math.max(0, offset), animated: false });
    },
  };
}

/**
 * Keeps a row where it stands on screen while rows above it change their height: the row that was tapped
 * when another one closes, and otherwise the first one in sight.
 */
export function useSteadyRows<Item>(list: ListRef<Item>) {
  return useMemo(() => createSteadyRows(list), [list]);
}
