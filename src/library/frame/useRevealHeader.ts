import { useMemo, useRef, useState } from "react";
import type { ScrollView, View } from "react-native";
import Animated, {
  scrollTo,
  useAnimatedReaction,
  useAnimatedRef,
  useAnimatedScrollHandler,
  useDerivedValue,
  useSharedValue,
} from "react-native-reanimated";
import { scheduleOnRN } from "react-native-worklets";
import { getEdgeStep } from "./edgeScroll";
import type { LibraryDragScroll } from "./libraryDragScroll";
import { useLibrarySearch } from "./librarySearch";

function clamp(value: number, least: number, most: number): number {
  "worklet";
  return Math.max(least, Math.min(most, value));
}

/**
 * A header that scrolls away with the first rows and returns as soon as the user scrolls up.
 * All of it runs with the scrolling itself.
 */
export function useRevealHeader() {
  const search = useLibrarySearch();
  const viewport = useRef<View>(null);
  const header = useRef<View>(null);
  const scroller = useAnimatedRef<Animated.ScrollView>();
  const [isDragging, setIsDragging] = useState(false);
  const [isOutOfSight, setIsOutOfSight] = useState(false);

  const headerHeight = useSharedValue(0);
  const contentHeight = useSharedValue(0);
  const frame = useSharedValue({ top: 0, height: 0 });
  const offset = useSharedValue(0);
  const lastOffset = useSharedValue(0);
  const hidden = useSharedValue(0);
  const hiddenInSearch = useSharedValue(0);

  const hiddenNow = useDerivedValue(() => {
    const progress = search ? search.progress.get() : 0;
    return hidden.get() * (1 - progress) + hiddenInSearch.get() * progress;
  });
  const stickyScrollY = useDerivedValue(() => offset.get() - hiddenNow.get());
  const visibleHeaderHeight = useDerivedValue(() => headerHeight.get() - hiddenNow.get());

  const onScroll = useAnimatedScrollHandler(({ contentOffset, contentSize, layoutMeasurement }) => {
    const most = Math.max(0, contentSize.height - layoutMeasurement.height);
    // Ignores how far iOS scrolls past the ends.
    const y = clamp(contentOffset.y, 0, most);
    offset.set(contentOffset.y);
    hidden.set(
      clamp(hidden.get() + y - lastOffset.get(), 0, Math.min(headerHeight.get(), most, y)),
    );
    lastOffset.set(y);
  });
  useAnimatedReaction(
    () => headerHeight.get() > 0 && hiddenNow.get() >= headerHeight.get(),
    (isHidden, wasHidden) => {
      if (wasHidden !== null && isHidden !== wasHidden) scheduleOnRN(setIsOutOfSight, isHidden);
    },
  );

  const dragScroll = useMemo((): LibraryDragScroll => {
    const measure = (then?: (top: number) => void) => {
      viewport.current?.measureInWindow((_x, top, _width, height) => {
        frame.set({ top, height });
        then?.(top);
      });
    };
    const getScroller = () => scroller.current as ScrollView | null;
    return {
      offset,
      stickyScrollY,
      visibleHeaderHeight,
      getSearchExitOffset: () => hiddenInSearch.get() - hidden.get(),
      stopScrolling: () => getScroller()?.scrollTo({ y: offset.get(), animated: false }),
      captureSearchInset: (panelBottom, goOn) =>
        // Phones can't read yet what was just written to `frame`.
        measure((top) => {
          const lowerEnd = top + headerHeight.get();
          hiddenInSearch.set(clamp(lowerEnd - panelBottom, 0, headerHeight.get()));
          goOn();
        }),
      begin: () => {
        measure();
        setIsDragging(true);
      },
      end: () => setIsDragging(false),
      scrollAtPointer: (pageY) => {
        "worklet";
        const { top, height } = frame.get();
        if (height === 0) return;
        const step = getEdgeStep(pageY, top + visibleHeaderHeight.get(), top + height);
        const y = clamp(offset.get() + step, 0, Math.max(0, contentHeight.get() - height));
        if (step === 0 || y === offset.get()) return;
        offset.set(y);
        scrollTo(scroller, 0, y, false);
      },
    };
  }, [
    contentHeight,
    frame,
    headerHeight,
    hidden,
    hiddenInSearch,
    offset,
    scroller,
    stickyScrollY,
    visibleHeaderHeight,
  ]);

  const showHeader = () => {
    hidden.set(0);
    lastOffset.set(0);
    (scroller.current as ScrollView | null)?.scrollTo({ y: 0, animated: false });
  };

  return {
    viewport,
    scroller,
    header,
    onScroll,
    onContentSizeChange: (_width: number, height: number) => contentHeight.set(height),
    tellHeaderHeight: (height: number) => headerHeight.set(height),
    hiddenNow,
    isDragging,
    isOutOfSight,
    /** Scrolls to the list's beginning. */
    showHeader,
    dragScroll,
  };
}
