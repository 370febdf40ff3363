/*
 * Lets the header stick below the visible part of the page's header and shows a line under it
 * while it is stuck. Of the shared props only `children` is used, since the browser itself keeps a
 * sticky element within its parent.
 */
import { useRef, useState } from "react";
import { StyleSheet, View, type ViewStyle } from "react-native";
import Animated, { useAnimatedReaction, useAnimatedStyle } from "react-native-reanimated";
import { scheduleOnRN } from "react-native-worklets";
import { atomColors } from "#/design/tokens/atomColors";
import { useLibraryDragScroll } from "../frame/libraryDragScroll";
import type { LibraryStickyHeaderProps } from "./stickyHeaderProps";

/** Uses the browser's sticky position. Moved by a script, the header would lag behind and tremble. */
export function LibraryStickyHeader({ children }: LibraryStickyHeaderProps) {
  const scroll = useLibraryDragScroll();
  const header = useRef<View>(null);
  const [isStuck, setIsStuck] = useState(false);
  const top = useAnimatedStyle(() => ({ top: scroll ? scroll.visibleHeaderHeight.get() : 0 }));
  // The browser counts the sticky shift in `offsetTop`. The header comes first in its section, so
  // a value above 0 means that it has left its own place.
  const lookWhetherStuck = () => {
    const element = header.current as unknown as HTMLElement | null;
    if (element) setIsStuck(element.offsetTop > 0);
  };
  // The reaction runs as a worklet, which can't read the page or set React state, so the look is
  // scheduled on the React Native thread. Setting the same boolean again changes nothing.
  useAnimatedReaction(
    () => (scroll ? scroll.offset.get() : 0),
    () => scheduleOnRN(lookWhetherStuck),
  );
  return (
    <Animated.View ref={header} testID="library-sticky-header" style={[styles.header, top]}>
      {children}
      <View style={[styles.line, { opacity: isStuck ? 1 : 0 }]} />
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  header: {
    position: "sticky" as ViewStyle["position"],
    zIndex: 1,
    backgroundColor: atomColors.N10White,
  },
  line: {
    position: "absolute",
    left: 0,
    right: 0,
    bottom: 0,
    height: 1,
    backgroundColor: atomColors.N40LightGray,
  },
});
