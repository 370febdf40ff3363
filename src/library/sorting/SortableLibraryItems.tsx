/*
 * Chooses between cards and rows for a section that is being sorted, according to the library's
 * display mode. Both get the same items and the same `onReorder`.
 */
import { useLibraryDisplayMode } from "../frame/displayMode";
import type { LibraryListItem } from "../items/LibraryListItem";
import { type LibraryItemProps, LibraryRowItem } from "../items/LibraryRowItem";
import { SortableCards } from "./SortableCards";
import { SortableLibraryRows } from "./SortableLibraryRows";

interface SortableLibraryItemsProps extends Omit<LibraryItemProps, "item"> {
  items: LibraryListItem[];
  /** The new order is being saved. */
  disabled?: boolean;
  onReorder: (items: LibraryListItem[]) => void;
  /**
   * Reaches the cards only. Rows have no tap that ends the sorting.
   */
  onFinish: () => void;
  buttonSize: number;
  typeLabel?: string;
}

/**
 * Stands outside the component, so that it is the same function on every render.
 */
const getTitle = ({ title }: LibraryListItem) => title;

/** A section's lists while they are put in order. */
export function SortableLibraryItems(props: SortableLibraryItemsProps) {
  const { items, disabled, onReorder, onFinish, buttonSize, ...row } = props;
  const order = { items, disabled, onReorder };
  // The key builds the cards anew when their size changes, so that heights measured at the old
  // size are dropped.
  if (useLibraryDisplayMode() === "cards")
    return (
      <SortableCards {...order} key={buttonSize} buttonSize={buttonSize} onFinish={onFinish} />
    );
  return (
    <SortableLibraryRows
      {...order}
      getTitle={getTitle}
      renderRow={(item, dragHandle, isDragging) => (
        <LibraryRowItem {...row} item={item} dragHandle={dragHandle} isDragging={isDragging} />
      )}
    />
  );
}
