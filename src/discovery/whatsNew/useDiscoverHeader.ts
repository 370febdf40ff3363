import { useEffect, useRef, useState } from "react";
import type { LayoutChangeEvent, NativeScrollEvent, NativeSyntheticEvent } from "react-native";
import { useAnimatedStyle, useSharedValue, withTiming } from "react-native-reanimated";

export const FEED_TOP_PADDING = 24;
/** The header's title changes so many points before the heading has scrolled away. */
const OVERLAP = 20;

/** Changes the header's title when the heading of the highlights has scrolled under it. */
export function useDiscoverHeader() {
  const offset = useRef(0);
  const threshold = useRef<number>(undefined);
  const [showHighlightsTitle, setShowHighlightsTitle] = useState(false);
  const shown = useSharedValue(0);
  useEffect(() => {
    shown.set(withTiming(showHighlightsTitle ? 1 : 0, { duration: 20 }));
  }, [shown, showHighlightsTitle]);

  const update = () =>
    setShowHighlightsTitle(threshold.current !== undefined && offset.current >= threshold.current);
  return {
    showHighlightsTitle,
    highlightsOpacity: useAnimatedStyle(() => ({ opacity: shown.get() })),
    discoverOpacity: useAnimatedStyle(() => ({ opacity: 1 - shown.get() })),
    onScroll({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) {
      offset.current = Math.max(0, nativeEvent.contentOffset.y);
      update();
    },
    onSubheaderLayout({ nativeEvent }: LayoutChangeEvent) {
      const { y, height } = nativeEvent.layout;
      threshold.current = y + height + FEED_TOP_PADDING - OVERLAP;
      update();
    },
  };
}
