/*
 * Shows a section's items in one of three forms: a sortable list, a wrapping grid of cards or
 * plain rows. Sorting is looked at first, so the display mode only decides between cards and rows.
 * The callbacks go on to whichever form is drawn, and `children` follow the items except while
 * sorting.
 */
import type { ReactNode } from "react";
import { StyleSheet, View } from "react-native";
import { useLibraryDisplayMode } from "../frame/displayMode";
import { SortableLibraryItems } from "../home/laterParts";
import { useCardGrid } from "./iconSize";
import { LibraryCard } from "./LibraryCard";
import type { LibraryListItem } from "./LibraryListItem";
import { LibraryRowItem } from "./LibraryRowItem";

interface LibraryItemsProps {
  items: LibraryListItem[];
  /**
   * The width of one card, and also passed to the sortable list; plain rows don't use it.
   */
  buttonSize: number;
  /** Replaces the name of the items' type in rows. */
  typeLabel?: string;
  onOpen: (item: LibraryListItem) => void;
  onOpenActions: (item: LibraryListItem) => void;
  /** The lists are being put in order. */
  sorting?: boolean;
  /** The new order is being saved. */
  saving?: boolean;
  onReorder?: (items: LibraryListItem[]) => void;
  onFinishSorting?: () => void;
  /** Follows the items. */
  children?: ReactNode;
}

/** The lists of one section. */
export function LibraryItems(props: LibraryItemsProps) {
  const { items, buttonSize, onOpen, onOpenActions, children } = props;
  const displayMode = useLibraryDisplayMode();
  const { columns } = useCardGrid();
  const { sorting = false, saving, onReorder, onFinishSorting } = props;
  // What rows and the sortable list have in common. Cards get their props singly, as they take no
  // `typeLabel`.
  const shared = { onOpen, onOpenActions, typeLabel: props.typeLabel };
  // Without `onReorder` a new order would have no receiver, so `sorting` alone leaves the usual
  // display in place.
  if (sorting && onReorder)
    return (
      <SortableLibraryItems
        {...shared}
        items={items}
        disabled={saving}
        onReorder={onReorder}
        onFinish={() => onFinishSorting?.()}
        buttonSize={buttonSize}
      />
    );
  // The grid is exactly as wide as its columns: with 3 columns of 120 it is 360, so the fourth
  // card wraps. `columns` comes from the hook and `buttonSize` from the caller, so both must be
  // worked out for the same width.
  if (displayMode === "cards")
    return (
      <View style={[styles.cards, { width: columns * buttonSize }]}>
        {items.map((item) => (
          <LibraryCard
            key={item.id}
            item={item}
            width={buttonSize}
            onOpen={onOpen}
            onOpenActions={onOpenActions}
          />
        ))}
        {children}
      </View>
    );
  return (
    <View>
      {items.map((item) => (
        <LibraryRowItem key={item.id} item={item} {...shared} />
      ))}
      {children}
    </View>
  );
}

const styles = StyleSheet.create({
  cards: { flexDirection: "row", flexWrap: "wrap", alignSelf: "center", paddingTop: 8 },
});
