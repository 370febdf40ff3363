/*
 * Keeps a paged scroller and a page number in step while a timer turns the pages. A turn sets the
 * page and scrolls there; scroll events then settle into a page once they pause. The refs carry
 * what timers and touch handlers need between renders, and only the page and the swipe count are
 * state.
 */
import { useIsFocused } from "@react-navigation/native";
import { useEffect, useEffectEvent, useRef, useState } from "react";
import type { NativeScrollEvent, NativeSyntheticEvent, ScrollView } from "react-native";
import { selectAccessibilityReduceMotion } from "#/state/accessibilitySection";
import { useAppSelector } from "#/state/storeAccess";

const PERIOD_MS = 5000;
/** Without scroll events for this long, scrolling counts as over. Browsers don't report its end. */
const REST_MS = 120;

/** A carousel that advances by itself, except while the user scrolls it. */
export function useCarousel(pages: number, width: number) {
  const isFocused = useIsFocused();
  const animated = !useAppSelector(selectAccessibilityReduceMotion);
  const scroller = useRef<ScrollView>(null);
  const [current, setCurrent] = useState(0);
  const [swipes, setSwipes] = useState(0);
  // The same page as "current", but readable at once: two quick steps before a render count on
  // from each other, and the resize effect needn't depend on the page.
  const latest = useRef(0);
  const isAdvancing = useRef(false);
  const isTouched = useRef(false);
  const rest = useRef<ReturnType<typeof setTimeout>>(undefined);

  const turnTo = (page: number) => {
    latest.current = page;
    setCurrent(page);
    scroller.current?.scrollTo({ x: page * width, animated });
  };

  // Keeps the current page when the window is resized.
  useEffect(() => {
    scroller.current?.scrollTo({ x: latest.current * width, animated: false });
  }, [width]);

  const advance = useEffectEvent(() => {
    if (isTouched.current) return;
    // Marks the coming scroll as the timer's own, so that its end isn't taken for a swipe.
    isAdvancing.current = true;
    turnTo((latest.current + 1) % pages);
  });
  // The swipe count is a dependency so that a user's scroll restarts the interval and the page
  // they chose stays for a full period. Nothing runs without focus or with fewer than two pages.
  useEffect(() => {
    if (!isFocused || pages < 2) return;
    const timer = setInterval(() => advance(), PERIOD_MS);
    return () => clearInterval(timer);
  }, [isFocused, pages, swipes]);

  useEffect(() => () => clearTimeout(rest.current), []);

  const onRest = (offset: number) => {
    // The nearest page, kept in range: at a width of 300, an offset of 590 gives 1.97 and so page
    // 2.
    const page = Math.min(pages - 1, Math.max(0, Math.round(offset / Math.max(width, 1))));
    latest.current = page;
    setCurrent(page);
    if (isAdvancing.current) isAdvancing.current = false;
    else setSwipes((count) => count + 1);
  };

  const release = () => {
    isTouched.current = false;
  };

  return {
    current,
    step: (by: 1 | -1) => turnTo(Math.min(pages - 1, Math.max(0, latest.current + by))),
    scrollerProps: {
      ref: scroller,
      onScroll: ({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) => {
        const { x } = nativeEvent.contentOffset;
        clearTimeout(rest.current);
        rest.current = setTimeout(() => onRest(x), REST_MS);
      },
      onTouchStart: () => {
        isTouched.current = true;
      },
      onTouchEnd: release,
      onTouchCancel: release,
    },
  };
}
