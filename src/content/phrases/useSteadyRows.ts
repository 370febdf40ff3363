import type { FlashListRef } from "@shopify/flash-list";
import { type RefObject, useMemo } from "react";

type ListRef<Item> = RefObject<FlashListRef<Item> | null>;

function createSteadyRows<Item>(list: ListRef<Item>) {
  let kept: { index: number; y: number } | undefined;
  /** The opened row, and the last scroll offset that was set here. */
  let opened: { index: number; offset: number } | undefined;
  const keep = (index: number | undefined) => {
    const y = index === undefined ? undefined : list.current?.getLayout(index)?.y;
    kept = index === undefined || y === undefined ? undefined : { index, y };
  };

  /** The scroll offset at which the opened row is visible, or its beginning if it is too long. */
  function findOffsetOfOpened(rows: FlashListRef<Item>, offset: number): number {
    const layout = opened && rows.getLayout(opened.index);
    if (!opened || !layout) return offset;
    const top = rows.getFirstItemOffset() + layout.y;
    const lowest = top + layout.height - rows.getWindowSize().height;
    return Math.max(offset, Math.min(top, lowest));
  }

  return {
    keepRow: keep,
    showRow: (index: number) => {
      opened = { index, offset: list.current?.getAbsoluteLastScrollOffset() ?? 0 };
    },
    /** For `onScroll`. */
    keepFirstRow: () => keep(list.current?.getFirstVisibleIndex()),
    /** For other rows. */
    forget: () => {
      keep(undefined);
      opened = undefined;
    },
    onCommitLayoutEffect: () => {
      const rows = list.current;
      if (!rows) return;
      const offset = rows.getAbsoluteLastScrollOffset();
      // The user has scrolled away since.
      if (opened && Math.abs(opened.offset - offset) > 2) opened = undefined;
      let wanted = offset;
      const y = kept && rows.getLayout(kept.index)?.y;
      if (kept && y !== undefined && y !== kept.y) {
        wanted = Math.max(0, offset + y - kept.y);
        kept.y = y;
      }
      wanted = findOffsetOfOpened(rows, wanted);
      if (opened) opened.offset = wanted;
      if (wanted !== offset) rows.scrollToOffset({ offset: wanted, animated: false });
    },
  };
}

/**
 * Keeps a row in its place on the screen when rows above it change their height: the tapped row when another one closes,
 * otherwise the first visible one. Scrolls an opened row fully into view.
 */
export function useSteadyRows<Item>(list: ListRef<Item>) {
  return useMemo(() => createSteadyRows(list), [list]);
}
