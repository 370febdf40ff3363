/*
 * Places a pressable search field above the browsed feed and tells the opener of the search where
 * that field is on the screen. A press on the field or the tab halts the feed, measures the
 * trigger in the window and reports the field's rectangle with the trigger's lower edge. While the
 * search is active the trigger takes no touches and is hidden from screen readers. The last scroll
 * offset is shared by the halt and by the thin line that sets the field off from scrolled content.
 */
import { memo, useRef } from "react";
import { type LayoutRectangle, type ScrollView, StyleSheet, View } from "react-native";
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from "react-native-reanimated";
import type { SearchOrigin, SearchPresentation } from "#/design/expandingSearch/searchOrigin";
import { useTabPress } from "#/design/expandingSearch/useTabPress";
import { useInert } from "#/design/overlays/inert";
import { atomColors } from "#/design/tokens/atomColors";
import { hiddenFromScreenreadersProps } from "#/design/tokens/hiddenFromScreenreadersProps";
import { pageColumn } from "#/design/tokens/sizes";
import { useDashboardSideMenu } from "#/library/DashboardSideMenuContext";
import { FakeSearchBar } from "#/library/listHeader/FakeSearchBar";
import { useAppText } from "#/texts/appText";
import { VerifiedPhrasesBrowse } from "../feed/VerifiedPhrasesBrowse";

interface VerifiedPhrasesSearchContentProps {
  onSearch: (origin: SearchOrigin) => void;
  presentation: SearchPresentation;
}

/** The search field over the feed. A press on it, or on the tab, opens the search. */
export const VerifiedPhrasesSearchContent = memo(function VerifiedPhrasesSearchContent({
  onSearch,
  presentation,
}: VerifiedPhrasesSearchContentProps) {
  const { progress, active, transitioning, extraViewportHeight } = presentation;
  const { isMenuVisible } = useDashboardSideMenu();
  const trigger = useRef<View>(null);
  const feed = useRef<ScrollView>(null);
  // Taken as relative to the trigger, whose window position is added on opening. Undefined until
  // the field has reported its layout, and until then a press opens nothing.
  const field = useRef<LayoutRectangle>(undefined);
  // A ref, since it changes with each scroll event and nothing that is rendered reads it.
  const offset = useRef(0);
  const edgeOpacity = useSharedValue(0);
  useInert(trigger, active);

  /** Stops the feed, which would otherwise go on scrolling under the search. */
  const holdFeed = () => feed.current?.scrollTo({ y: offset.current, animated: false });
  const openSearch = () => {
    holdFeed();
    trigger.current?.measureInWindow((x, y, _width, height) => {
      if (!field.current) return;
      // A field at x 16, y 8 in a trigger at x 0, y 50 gives a pill at x 16, y 58, with its size
      // unchanged.
      const pill = { ...field.current, x: field.current.x + x, y: field.current.y + y };
      onSearch({ pill, panelBottom: y + height });
    });
  };
  useTabPress(openSearch, !active);

  // At a progress of 0.25 the field still has an opacity of 0.75, and at 1 it is invisible.
  const fading = useAnimatedStyle(() => ({ opacity: 1 - progress.get() }));
  const edge = useAnimatedStyle(() => ({ opacity: edgeOpacity.get() }));
  return (
    <View style={styles.content}>
      <View
        ref={trigger}
        testID="verified-search-trigger"
        onTouchStart={holdFeed}
        {...(active ? hiddenFromScreenreadersProps : undefined)}
        style={{ pointerEvents: active ? "none" : "auto" }}
      >
        <Animated.View style={[styles.trigger, fading]}>
          <FakeSearchBar
            placeholder={useAppText("mainSearch_placeholder")}
            onPress={openSearch}
            onFieldLayout={(layout) => {
              field.current = layout;
            }}
            containerStyle={styles.searchBar}
          />
        </Animated.View>
        <Animated.View style={[styles.edge, edge]} />
      </View>
      <VerifiedPhrasesBrowse
        scrollViewRef={feed}
        onScroll={(y) => {
          // Starts the fade only when the feed leaves or reaches the top: going from 0 to 12 shows
          // the line, going on to 40 starts nothing. This needs the former offset, so the ref is
          // updated afterwards.
          if (y > 0 !== offset.current > 0)
            edgeOpacity.set(withTiming(y > 0 ? 1 : 0, { duration: 80 }));
          offset.current = y;
        }}
        scrollEnabled={!transitioning && !isMenuVisible}
        extraViewportHeight={extraViewportHeight}
      />
    </View>
  );
});

const styles = StyleSheet.create({
  content: { flex: 1 },
  trigger: { paddingBottom: 16 },
  searchBar: { ...pageColumn, paddingVertical: 0 },
  edge: {
    position: "absolute",
    left: 0,
    right: 0,
    bottom: 0,
    height: 1,
    backgroundColor: atomColors.N30Platinum,
  },
});
