import { type RefObject, useEffect, useLayoutEffect, useRef } from "react";
import type { FlatList, FlatListProps, NativeScrollEvent } from "react-native";
import { showEnd, watchWheel } from "#/design/lists/listEnd";

/** After the user has scrolled up, the list stays there for this long before it follows new entries again. */
const LOOK_UP_MS = 5000;
/** How long a list glides on after a swipe. */
const GLIDE_MS = 1000;
const NEAR_END = 80;

type Handlers = "onLayout" | "onContentSizeChange" | "onScroll" | "onScrollBeginDrag";

/** Keeps a growing list scrolled to its end. */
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
  // Only the user's scrolling counts: the list also scrolls by itself when it grows or corrects estimated heights.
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
