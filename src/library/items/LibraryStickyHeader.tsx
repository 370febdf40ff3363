/*
 * Keeps a section's header in sight by shifting it down as the list scrolls, with a thin line
 * under it while it is shifted. Both animated styles read the shared scroll position, so scrolling
 * needs no React render.
 */
import { StyleSheet } from "react-native";
import Animated, { interpolate, useAnimatedStyle } from "react-native-reanimated";
import { atomColors } from "#/design/tokens/atomColors";
import { useLibraryDragScroll } from "../frame/libraryDragScroll";
import type { LibraryStickyHeaderProps } from "./stickyHeaderProps";

export function LibraryStickyHeader({ y, travel, children }: LibraryStickyHeaderProps) {
  const stickyScrollY = useLibraryDragScroll()?.stickyScrollY;
  const stick = useAnimatedStyle(() => {
    // With `y` 200 and `travel` 300, a scroll of 350 shifts the header by 150, and one of 600
    // stops it at 300, the section's end. Without a scroll context it stays in place.
    const past = stickyScrollY ? stickyScrollY.get() - y : 0;
    return { transform: [{ translateY: Math.max(0, Math.min(travel, past)) }] };
  });
  const line = useAnimatedStyle(() => {
    const past = stickyScrollY ? stickyScrollY.get() - y : 0;
    // `interpolate` needs rising steps, and 0.5 lies below `travel - 0.5` only if `travel` is
    // above 1; hence the condition below.
    const steps = [0, 0.5, travel - 0.5, travel];
    return { opacity: travel > 1 ? interpolate(past, steps, [0, 1, 1, 0], "clamp") : 0 };
  });
  return (
    <Animated.View testID="library-sticky-header" style={[styles.header, stick]}>
      {children}
      <Animated.View style={[styles.line, line]} />
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  header: { zIndex: 1, backgroundColor: atomColors.N10White },
  line: {
    position: "absolute",
    left: 0,
    right: 0,
    bottom: 0,
    height: 1,
    backgroundColor: atomColors.N40LightGray,
  },
});
