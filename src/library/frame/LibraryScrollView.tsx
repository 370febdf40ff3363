import { type ReactNode, useCallback, useRef, useState } from "react";
import { Platform, type ScrollViewProps, StyleSheet, View } from "react-native";
import Animated, { useAnimatedStyle } from "react-native-reanimated";
import { useInert } from "#/design/overlays/inert";
import { atomColors } from "#/design/tokens/atomColors";
import { hiddenFromScreenreadersProps } from "#/design/tokens/hiddenFromScreenreadersProps";
import { pageColumn } from "#/design/tokens/sizes";
import { keyboard } from "#/platform/keyboard";
import { LibraryDisplayModeContext } from "./displayMode";
import { LibraryDragScrollContext } from "./libraryDragScroll";
import { LibraryLoadingIndicator } from "./LibraryLoadingIndicator";
import { useLibrarySearch } from "./librarySearch";
import { useDisplayedMode } from "./useDisplayedMode";
import { useRevealHeader } from "./useRevealHeader";

interface LibraryScrollViewProps extends ScrollViewProps {
  /** Hidden while scrolling down. */
  revealHeader?: ReactNode;
  loading?: boolean;
  children: ReactNode;
}

/** The library's page: its sections, with a header that hides while scrolling down. */
export function LibraryScrollView(props: LibraryScrollViewProps) {
  const { revealHeader, loading = false, scrollEnabled = true, children, ...scrollProps } = props;
  const search = useLibrarySearch();
  const [headerHeight, setHeaderHeight] = useState(0);
  const isReady = !loading && (!revealHeader || headerHeight > 0);
  const { viewport, scroller, header, ...reveal } = useRevealHeader();
  const { showHeader, tellHeaderHeight, hiddenNow, dragScroll } = reveal;
  const startAgain = useRef(showHeader);
  const mode = useDisplayedMode(
    isReady,
    useCallback(() => startAgain.current(), []),
  );
  const move = useAnimatedStyle(() => ({ transform: [{ translateY: -hiddenNow.get() }] }));
  useInert(header, reveal.isOutOfSight);

  return (
    <LibraryDragScrollContext.Provider value={dragScroll}>
      <View ref={viewport} testID="library-scroll-viewport" style={styles.viewport}>
        {revealHeader ? (
          <Animated.View
            testID="library-reveal-header"
            {...(reveal.isOutOfSight && hiddenFromScreenreadersProps)}
            onTouchStart={dragScroll.stopScrolling}
            style={[styles.header, move]}
          >
            <View
              ref={header}
              testID="library-reveal-header-content"
              style={styles.column}
              onLayout={({ nativeEvent }) => {
                tellHeaderHeight(nativeEvent.layout.height);
                setHeaderHeight(nativeEvent.layout.height);
              }}
            >
              {revealHeader}
            </View>
          </Animated.View>
        ) : null}
        <Animated.ScrollView
          removeClippedSubviews={false}
          keyboardShouldPersistTaps="handled"
          {...keyboard.dismissedByDrag}
          {...scrollProps}
          ref={scroller}
          scrollEnabled={scrollEnabled && !reveal.isDragging && !search?.transitioning}
          scrollEventThrottle={16}
          onScroll={reveal.onScroll}
          onContentSizeChange={reveal.onContentSizeChange}
          style={clearOfHeaders}
        >
          <Animated.View
            testID="library-scroll-content"
            style={[mode.fade, { pointerEvents: mode.isSettled ? "auto" : "none" }]}
          >
            <View testID="library-header-spacer" style={{ height: headerHeight }} />
            {isReady ? (
              <LibraryDisplayModeContext.Provider value={mode.displayed}>
                <View testID="library-sections" style={styles.column}>
                  {children}
                </View>
                <View
                  key={mode.displayed}
                  testID="library-layout-ready"
                  onLayout={mode.onLaidOut}
                />
              </LibraryDisplayModeContext.Provider>
            ) : null}
            <View
              testID="library-search-bottom-space"
              style={{ height: search?.extraViewportHeight ?? 0 }}
            />
          </Animated.View>
        </Animated.ScrollView>
        {mode.isSettled ? null : <LibraryLoadingIndicator />}
      </View>
    </LibraryDragScrollContext.Provider>
  );
}

/** Keeps browsers from scrolling focused controls under the sticky headers. */
const clearOfHeaders = Platform.select({ web: { scrollPaddingTop: 140 } as object });

const styles = StyleSheet.create({
  // The header slides out at its top.
  viewport: { flex: 1, overflow: "hidden", backgroundColor: atomColors.N10White },
  column: { ...pageColumn },
  header: {
    position: "absolute",
    top: 0,
    left: 0,
    right: 0,
    zIndex: 2,
    backgroundColor: atomColors.N10White,
  },
});
