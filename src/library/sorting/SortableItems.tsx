/*
 * Draws a list or grid whose items can be dragged, and shows the drag while it lasts. Items report
 * their heights when laid out, and `getSlots` turns these into places that `useSorting` works
 * with. While something is lifted, its original stays in the layout unseen, a copy is drawn on
 * top, and the others step aside by transforms alone. The order itself is the parent's: it is
 * handed out through `onReorder` and shows once it returns as `items`.
 */
import { memo, type ReactNode, useRef, useState } from "react";
import { StyleSheet, View } from "react-native";
import { GestureDetector } from "react-native-gesture-handler";
import Animated from "react-native-reanimated";
import { atomColors } from "#/design/tokens/atomColors";
import { atomShadows } from "#/design/tokens/atomShadows";
import { getColorWithOpacity } from "#/design/tokens/getColorWithOpacity";
import { hiddenFromScreenreadersProps } from "#/design/tokens/hiddenFromScreenreadersProps";
import { selectAccessibilityReduceMotion } from "#/state/accessibilitySection";
import { useAppSelector } from "#/state/storeAccess";
import { layOutCells, layOutRows, type Slot } from "./dropPlace";
import { getShift, type Sortable } from "./ItemDrag";
import { useSorting } from "./useSorting";
import type { Id } from "#/services/records";

/** What an item needs to draw its handle. */
export interface Place {
  /** From 1. */
  position: number;
  /**
   * Of the whole list, even while only part of it is drawn.
   */
  count: number;
  /** How many items stand side by side. */
  columns: number;
  disabled: boolean;
  /** The copy that follows the finger. */
  isLifted: boolean;
  move: (steps: number) => void;
  hasJustMoved: () => boolean;
}

interface SortableItemsProps<Item extends Sortable> {
  items: readonly Item[];
  /** How many are drawn so far, if a long list is drawn in steps. Nothing can be dragged until all are. */
  drawnCount?: number;
  disabled?: boolean;
  onReorder: (items: Item[]) => void;
  renderItem: (item: Item, place: Place) => ReactNode;
  /** The width of the drag handle at a row's end. Without it, an item is picked up by holding it anywhere. */
  handleWidth?: number;
  /** Of cards that stand side by side. */
  cellWidth?: number;
}

/**
 * How long a neighbour takes to step aside, in milliseconds.
 */
const MAKE_ROOM_MS = 160;

/** A list whose items are put in order by finger, mouse, keys or a screen reader. */
export function SortableItems<Item extends Sortable>(props: SortableItemsProps<Item>) {
  const { items, drawnCount, disabled = false, onReorder, renderItem } = props;
  const { handleWidth, cellWidth } = props;
  // Kept by id, so that a height stays with its item when the order changes. As a ref, it can be
  // filled during layout without rendering again.
  const heights = useRef(new Map<Id, number>());
  const [width, setWidth] = useState(0);
  // The width is 0 until the first layout, hence at least one column. A width of 330 with cells of
  // 100 gives 3.
  const columns = cellWidth ? Math.max(1, Math.floor(width / cellWidth)) : 1;

  // Computed when asked for, so that it uses the latest heights. Rows are stacked: heights of 96,
  // 120 and 96 start at 0, 96 and 216. Cards all get the height of the tallest, as the grid needs
  // equal cells. An item that hasn't been measured counts as 0, which is why dragging has to wait
  // for `isDrawn`.
  const getSlots = (): Slot[] => {
    const measured = items.map(({ id }) => heights.current.get(id) ?? 0);
    if (!cellWidth) return layOutRows(measured);
    return layOutCells(items.length, { width: cellWidth, height: Math.max(...measured) }, columns);
  };
  // Without `drawnCount`, the `slice` below draws the whole list, so it counts as drawn.
  const isDrawn = drawnCount === undefined || drawnCount >= items.length;
  const sorting = useSorting({
    items,
    disabled,
    isDrawn,
    handleWidth,
    columns,
    getSlots,
    onReorder,
  });
  const { lift, move, hasJustMoved } = sorting;

  // Taken from the lift's own items, because `from` is an index into the order from before the
  // drag.
  const lifted = lift?.items[lift.from];
  const slot = lift?.slots[lift.from];
  return (
    <GestureDetector gesture={sorting.pan} touchAction="pan-y">
      <View
        style={cellWidth ? styles.cells : undefined}
        onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width)}
      >
        {items.slice(0, drawnCount).map((item, index) => {
          // With a row dragged from index 1 to 3, rows 2 and 3 move up by the dragged row's height
          // and the others stay. If it then goes back to 2, row 3 returns to its place. It still
          // does so smoothly, because `high` remains 3 and keeps it within the moving range.
          const { x, y } = getShift(lift, index, columns);
          return (
            <SortableItem
              key={item.id}
              item={item}
              position={index + 1}
              count={items.length}
              columns={columns}
              disabled={disabled}
              x={x}
              y={y}
              isMoving={lift !== undefined && index >= lift.low && index <= lift.high}
              isAway={index === lift?.from}
              heights={heights}
              move={move}
              hasJustMoved={hasJustMoved}
              renderItem={renderItem}
            />
          );
        })}
        {lifted && slot ? (
          <Animated.View
            {...hiddenFromScreenreadersProps}
            style={[
              styles.copy,
              cellWidth ? { width: cellWidth } : styles.copiedRow,
              sorting.copyStyle,
            ]}
          >
            <View style={cellWidth ? styles.liftedCard : undefined}>
              {renderItem(lifted, {
                position: lift.to + 1,
                count: items.length,
                columns,
                disabled: true,
                isLifted: true,
                // The copy only shows the item. Moves by key or screen reader come from the
                // original.
                move: () => {},
                hasJustMoved,
              })}
            </View>
          </Animated.View>
        ) : null}
      </View>
    </GestureDetector>
  );
}

/**
 * Takes the place apart into plain values. A new `Place` object on every render would defeat the
 * `memo` of `SortableItem`.
 */
interface SortableItemProps<Item extends Sortable> extends Omit<Place, "isLifted" | "move"> {
  item: Item;
  x: number;
  y: number;
  /** The dragged item has passed it, so it has to move. */
  isMoving: boolean;
  /**
   * The original of the dragged item. It turns transparent instead of being taken out, so that the
   * layout and the measured slots stay as they are.
   */
  isAway: boolean;
  /**
   * The ref itself is passed, so a new measurement changes no props.
   */
  heights: { current: Map<Id, number> };
  move: (item: Item, steps: number) => void;
  renderItem: (item: Item, place: Place) => ReactNode;
}

/**
 * During a drag, only the items whose shift or state changes are drawn again, as long as the
 * parent keeps `renderItem` and the item objects the same. The cast at the end restores the type
 * parameter, which `memo` drops.
 */
const SortableItem = memo(function SortableItem<Item extends Sortable>(
  props: SortableItemProps<Item>,
) {
  const { item, x, y, isMoving, isAway, heights, move, renderItem } = props;
  const { position, count, columns, disabled, hasJustMoved } = props;
  const reduceMotion = useAppSelector(selectAccessibilityReduceMotion);
  return (
    <Animated.View
      onLayout={({ nativeEvent }) => heights.current.set(item.id, nativeEvent.layout.height)}
      style={{
        opacity: isAway ? 0 : 1,
        transform: [{ translateX: x }, { translateY: y }],
        // After the drop, all take their new places without a transition.
        transitionProperty: "transform",
        transitionDuration: isMoving && !reduceMotion ? MAKE_ROOM_MS : 0,
        transitionTimingFunction: "ease-out",
      }}
    >
      {renderItem(item, {
        position,
        count,
        columns,
        disabled,
        isLifted: false,
        // Binds the shared `move` to this item, so that the handle needs to know only the number
        // of steps.
        move: (steps) => move(item, steps),
        hasJustMoved,
      })}
    </Animated.View>
  );
}) as <Item extends Sortable>(props: SortableItemProps<Item>) => ReactNode;

/**
 * The copy starts at the list's top left corner and is brought to its place by `copyStyle`. It
 * takes no pointer events, so it can't get between the finger and the list.
 */
const styles = StyleSheet.create({
  cells: { flexDirection: "row", flexWrap: "wrap" },
  copy: { position: "absolute", top: 0, left: 0, zIndex: 100, pointerEvents: "none" },
  copiedRow: {
    right: 0,
    borderTopWidth: 1,
    borderBottomWidth: 1,
    borderColor: atomColors.N40LightGray,
    ...atomShadows.two,
  },
  liftedCard: {
    // Keeps its name readable over other cards.
    backgroundColor: getColorWithOpacity(atomColors.N10White, 0.85),
    borderRadius: 16,
    transform: [{ scale: 1.1 }],
  },
});
