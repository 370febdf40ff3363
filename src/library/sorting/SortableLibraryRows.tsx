/*
 * Gives each row a handle and leaves the look of the row to the caller. `SortableItems` handles
 * the order and the drag, and its `renderItem` is translated here into `renderRow` with a finished
 * handle.
 */
import Menu from "lucide-react-native/icons/menu";
import type { ReactNode } from "react";
import { StyleSheet } from "react-native";
import { atomColors } from "#/design/tokens/atomColors";
import { MIN_PRESSABLE_SIZE } from "#/design/tokens/sizes";
import { useAppText } from "#/texts/appText";
import { MoveControl } from "./MoveControl";
import { type Place, SortableItems } from "./SortableItems";
import type { Sortable } from "./ItemDrag";

interface SortableLibraryRowsProps<Item extends Sortable> {
  items: readonly Item[];
  drawnCount?: number;
  disabled?: boolean;
  onReorder: (items: Item[]) => void;
  getTitle: (item: Item) => string;
  /**
   * Must place the handle at the row's end, where the drag is picked up. During a drag it is
   * called for the dragged item twice: for the hidden original, and with `isDragging` for the
   * copy.
   */
  renderRow: (item: Item, dragHandle: ReactNode, isDragging: boolean) => ReactNode;
}

/** Rows with a handle at their end. */
export function SortableLibraryRows<Item extends Sortable>(props: SortableLibraryRowsProps<Item>) {
  // Whatever isn't needed for drawing a row goes to `SortableItems` unchanged, `drawnCount`
  // included.
  const { getTitle, renderRow, ...list } = props;
  return (
    <SortableItems
      {...list}
      handleWidth={HANDLE_REACH}
      renderItem={(item, place) =>
        renderRow(item, <DragHandle title={getTitle(item)} place={place} />, place.isLifted)
      }
    />
  );
}

/**
 * Passes no `onPress`, so the handle offers moves but no activation. The title in the label tells
 * the handles apart for screen readers.
 */
function DragHandle({ title, place }: { title: string; place: Place }) {
  const customizeOrder = useAppText("customizeOrder");
  return (
    <MoveControl label={`${customizeOrder}: ${title}`} place={place} style={styles.handle}>
      <Menu width={20} height={20} color={atomColors.N60SpanishGray} />
    </MoveControl>
  );
}

/** The handle and what lies between it and the edge. */
const HANDLE_REACH = 60;

/**
 * The icon measures only 20, so the handle around it is enlarged to the smallest size that can be
 * pressed well.
 */
const styles = StyleSheet.create({
  handle: {
    width: MIN_PRESSABLE_SIZE,
    height: MIN_PRESSABLE_SIZE,
    alignItems: "center",
    justifyContent: "center",
    borderRadius: 8,
  },
});
