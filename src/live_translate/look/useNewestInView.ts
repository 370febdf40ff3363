import { type RefObject, useEffect, useLayoutEffect, useRef } from "react";
import type { FlatList, FlatListProps, NativeScrollEvent } from "react-native";
import { showEnd, watchWheel } from "#/design/lists/listEnd";

/** Whoever looks something up isn't pulled away from it, but nobody has to scroll back either. */
const LOOK_UP_MS = 5000;
/** So long a list glides on after a push. */
const GLIDE_MS = 1000;
const NEAR_END = 80;

type Handlers = "onLayout" | "onContentSizeChange" | "onScroll" | "onScrollBeginDrag";

/** Keeps a list at its end whenever that grows. */
export function useNewestInView(
  list: RefObject<FlatList | null>,
  newest: unknown,
): Pick<FlatListProps<unknown>, Handlers> {
  const pushedAt = useRef(-Infinity);
  const lookedUpAt = useRef(-Infinity);
  const follow = () => {
    if (Date.now() - lookedUpAt.current > LOOK_UP_MS) showEnd(list.current);
  };
  const notePush = () => {
    pushedAt.current = Date.now();
  };
  // The list scrolls by itself, too: while it grows, and when it measures what it has estimated.
  const notePlace = ({ contentOffset, contentSize, layoutMeasurement }: NativeScrollEvent) => {
    const left = contentSize.height - layoutMeasurement.height - contentOffset.y;
    if (left <= NEAR_END) lookedUpAt.current = -Infinity;
    else if (Date.now() - pushedAt.current < GLIDE_MS) lookedUpAt.current = Date.now();
  };
  useLayoutEffect(follow, [list, newest]);
  useEffect(() => watchWheel(list.current, notePush), [list]);
  return {
    onLayout: follow,
    onContentSizeChange: follow,
    onScroll: ({ nativeEvent }) => notePlace(nativeEvent),
    onScrollBeginDrag: notePush,
  };
}
