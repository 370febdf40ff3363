import { useEffect, useState } from "react";
import { Gesture } from "react-native-gesture-handler";
import {
  useAnimatedStyle,
  useFrameCallback,
  useSharedValue,
  withTiming,
} from "react-native-reanimated";
import { scheduleOnRN } from "react-native-worklets";
import { isWebBuild } from "#/platform/target";
import { useWatched } from "#/platform/Watched";
import { selectAccessibilityReduceMotion } from "#/state/accessibilitySection";
import { useAppSelector } from "#/state/storeAccess";
import { useLibraryDragScroll } from "../frame/libraryDragScroll";
import { beginSettling, endSettling } from "./dropsSettled";
import { findCell, findRow, movePlace, type Slot } from "./dropPlace";
import { getRest, isSameOrder, ItemDrag, type Sortable } from "./ItemDrag";

interface SortingOptions<Item extends Sortable> {
  items: readonly Item[];
  /** An order is being saved. */
  disabled: boolean;
  /** False while a long list is still being drawn, and the places of its items aren't known yet. */
  isDrawn: boolean;
  /** The width of the drag handle at a row's end. Without it, an item is picked up by holding it anywhere. */
  handleWidth: number | undefined;
  columns: number;
  /** Where all items lie, as they are shown now. */
  getSlots: () => Slot[];
  onReorder: (items: Item[]) => void;
}

interface Held {
  slots: Slot[];
  from: number;
  scrollStart: number;
}

const SETTLE_MS = 160;
const HOLD_MS = 100;

/**
 * Lets one item of a list be taken to another place. The lifted item follows the finger on the UI thread; the
 * others are drawn anew only when they make room.
 */
export function useSorting<Item extends Sortable>(options: SortingOptions<Item>) {
  const { items, disabled, isDrawn, handleWidth, columns, getSlots, onReorder } = options;
  const scroll = useLibraryDragScroll();
  const scrollOffset = scroll?.offset;
  const scrollAtPointer = scroll?.scrollAtPointer;
  const reduceMotion = useAppSelector(selectAccessibilityReduceMotion);
  const [drag] = useState(() => new ItemDrag<Item>());
  const lift = useWatched(drag);
  const { makeRoom, hasJustMoved } = drag;

  const held = useSharedValue<Held | null>(null);
  const finger = useSharedValue({ x: 0, y: 0, pageY: 0 });
  const copy = useSharedValue({ x: 0, y: 0 });
  const shownPlace = useSharedValue(-1);

  const follow = () => {
    "worklet";
    const now = held.get();
    const start = now?.slots[now.from];
    if (!now || !start) return;
    const { x, y } = finger.get();
    const scrolled = scrollOffset ? scrollOffset.get() - now.scrollStart : 0;
    const left = columns === 1 ? start.x : start.x + x;
    const top = start.y + y + scrolled;
    copy.set({ x: left, y: top });
    const to =
      columns === 1
        ? findRow(now.slots, now.from, top)
        : findCell(now.slots, now.from, left, top, columns);
    if (to === shownPlace.get()) return;
    shownPlace.set(to);
    scheduleOnRN(makeRoom, to);
  };
  // Runs in every frame, so that the list goes on scrolling while the finger rests at an edge.
  const frames = useFrameCallback(() => {
    if (!held.get()) return;
    if (scrollAtPointer) scrollAtPointer(finger.get().pageY);
    follow();
  }, false);

  const pickUp = (x: number, y: number) => {
    const taken = disabled ? undefined : drag.pickUp(items, getSlots(), x, y);
    if (!taken) return;
    const { slots, from } = taken;
    copy.set({ x: slots[from]!.x, y: slots[from]!.y });
    shownPlace.set(from);
    held.set({ slots, from, scrollStart: scrollOffset?.get() ?? 0 });
    scroll?.begin();
    frames.setActive(true);
  };
  const stopFollowing = () => {
    held.set(null);
    frames.setActive(false);
    scroll?.end();
  };
  const settle = () => {
    const reordered = drag.settle();
    if (reordered) onReorder(reordered);
    endSettling();
  };
  const endDrag = (isDropped: boolean) => {
    // Not from `held`: on phones what was just written there can't be read yet, and an item that is let go at once would hang.
    const dropped = drag.drop();
    if (!dropped) return;
    stopFollowing();
    if (!isDropped) {
      drag.cancel();
      return;
    }
    beginSettling();
    const { x, y } = getRest(dropped, columns);
    copy.set(
      withTiming({ x, y }, { duration: reduceMotion ? 0 : SETTLE_MS }, () => {
        "worklet";
        scheduleOnRN(settle);
      }),
    );
  };

  // The items have changed, or are being saved: the drag is given up.
  const isOutdated = lift !== undefined && (disabled || !isSameOrder(lift.items, items));
  useEffect(() => {
    if (!isOutdated) return;
    held.set(null);
    frames.setActive(false);
    scroll?.end();
    drag.cancel();
  }, [isOutdated, drag, frames, held, scroll]);
  const endScroll = scroll?.end;
  useEffect(() => endScroll, [endScroll]);

  const grip = handleWidth
    ? Gesture.Pan().minDistance(0).hitSlop({ right: 0, width: handleWidth })
    : isWebBuild
      ? Gesture.Pan().minDistance(4)
      : Gesture.Pan().activateAfterLongPress(HOLD_MS);
  const pan = grip
    .enabled(!disabled && isDrawn)
    .maxPointers(1)
    // In one expression with `grip`, or the callbacks aren't recognized as code for the UI thread.
    .onStart(({ x, y, translationX, translationY, absoluteY }) => {
      "worklet";
      finger.set({ x: translationX, y: translationY, pageY: absoluteY });
      scheduleOnRN(pickUp, x - translationX, y - translationY);
    })
    .onUpdate(({ translationX, translationY, absoluteY }) => {
      "worklet";
      finger.set({ x: translationX, y: translationY, pageY: absoluteY });
      follow();
    })
    .onFinalize((_event, isDropped) => {
      "worklet";
      scheduleOnRN(endDrag, isDropped);
    });

  return {
    pan,
    lift: isOutdated ? undefined : lift,
    copyStyle: useAnimatedStyle(() => {
      const { x, y } = copy.get();
      return { transform: [{ translateX: x }, { translateY: y }] };
    }),
    hasJustMoved,
    /** One place or more towards the end, or towards the beginning. */
    move: (item: Item, steps: number) => {
      const from = items.findIndex(({ id }) => id === item.id);
      const to = Math.max(0, Math.min(items.length - 1, from + steps));
      if (disabled || drag.get() || from < 0 || from === to) return;
      onReorder(movePlace(items, from, to));
    },
  };
}
