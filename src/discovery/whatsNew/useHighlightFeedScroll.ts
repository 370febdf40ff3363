import { useCallback, useEffect, useRef } from "react";
import type { LayoutChangeEvent, NativeScrollEvent, NativeSyntheticEvent } from "react-native";
import { afterNextPaint } from "#/platform/scheduling";

/** Calls `loadMore` when less than half a screen is left below, also if the feed is too short to scroll. */
export function useHighlightFeedScroll(loadMore: () => void, isBusy: boolean) {
  const seen = useRef({ viewport: 0, content: 0, offset: 0 });
  const cancelCheck = useRef<() => void>(undefined);

  const check = useCallback(() => {
    const { viewport, content, offset } = seen.current;
    const isMeasured = viewport > 0 && content > 0;
    if (!isBusy && isMeasured && content - viewport - offset <= viewport / 2) loadMore();
  }, [loadMore, isBusy]);

  // Checks once for several changes at the same time.
  const checkSoon = useCallback(() => {
    cancelCheck.current?.();
    cancelCheck.current = afterNextPaint(check);
  }, [check]);
  useEffect(() => {
    checkSoon();
    return () => cancelCheck.current?.();
  }, [checkSoon]);

  return {
    onScroll({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) {
      seen.current = {
        viewport: nativeEvent.layoutMeasurement.height,
        content: nativeEvent.contentSize.height,
        offset: Math.max(0, nativeEvent.contentOffset.y),
      };
      check();
    },
    onLayout({ nativeEvent }: LayoutChangeEvent) {
      seen.current.viewport = nativeEvent.layout.height;
      checkSoon();
    },
    onContentSizeChange(_width: number, height: number) {
      seen.current.content = height;
      checkSoon();
    },
  };
}
