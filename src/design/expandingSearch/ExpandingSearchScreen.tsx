/*
 * Lays four layers over one another: the header, the search bar, the body and the results. A press
 * in the body calls onSearch with the place of the pill, the hook turns that into an origin, and a
 * single progress value from 0 to 1 then drives the movement of the layers. Heights measured
 * through onLayout go into state, and the offsets that the animated styles use are worked out from
 * them during render. The back press, the tab press and the cancel button all end in the same
 * close function.
 */
import { useIsFocused } from "@react-navigation/native";
import { type ReactNode, useMemo, useRef, useState } from "react";
import { type LayoutRectangle, StyleSheet, type TextInput, View } from "react-native";
import Animated, { interpolate, useAnimatedStyle } from "react-native-reanimated";
import { SearchBar } from "#/design/inputs/SearchBar";
import { useInert } from "#/design/overlays/inert";
import { useFocusAgain } from "#/design/overlays/useFocusAgain";
import { useBackPress } from "#/design/overlays/useBackPress";
import { AppKeyboardAvoidingView } from "#/design/page/AppKeyboardAvoidingView";
import { atomColors } from "#/design/tokens/atomColors";
import { hiddenFromScreenreadersProps } from "#/design/tokens/hiddenFromScreenreadersProps";
import { headerVariables, pageColumn } from "#/design/tokens/sizes";
import { getCapsuleStart, type SearchOrigin, type SearchPresentation } from "./searchOrigin";
import { useExpandingSearch } from "./useExpandingSearch";
import { useTabPress } from "./useTabPress";

interface ExpandingSearchScreenProps {
  header: ReactNode;
  placeholder: string;
  testIDPrefix: string;
  /** The results show as soon as the search opens, not only once something is typed. */
  showResultsWhenEmpty?: boolean;
  /**
   * The content has to pass onSearch a rectangle in window coordinates, since the hook subtracts
   * the position of the shell from it.
   */
  renderContent: (search: {
    onSearch: (origin: SearchOrigin) => void;
    presentation: SearchPresentation;
  }) => ReactNode;
  /** For the text as typed. */
  renderResults: (query: string) => ReactNode;
}

/**
 * Serves both as the first guess of the header's height and as the distance the header frame
 * travels, so the search bar starts where the retreating frame ends.
 */
const barHeight = headerVariables.defaultHeight;

/** A screen whose search pill grows into a search field in the header's place. */
export function ExpandingSearchScreen(props: ExpandingSearchScreenProps) {
  const { placeholder, testIDPrefix, showResultsWhenEmpty = false } = props;
  // Measured by the hook, so that a rectangle in the window can be turned into one inside this
  // screen.
  const shell = useRef<View>(null);
  const input = useRef<TextInput>(null);
  const search = useExpandingSearch({ shell, input });
  const { progress, isOpen, isActive, isTransitioning, query, origin, lockedHeight } = search;
  const isFocused = useIsFocused();
  const [headerHeight, setHeaderHeight] = useState<number>(barHeight);
  const [searchBarHeight, setSearchBarHeight] = useState(0);
  // Stays undefined until the search bar has reported its layout. Until then no capsule is drawn
  // and getCapsuleStart returns offsets that move nothing.
  const [field, setField] = useState<LayoutRectangle>();

  // Only the lowest barHeight of the header gives way to the search. With a header of 100 and a
  // bar of 56, the search bar starts at 44, and what stands above that line stays visible.
  const searchTop = headerHeight - barHeight;
  const resultsTop = searchTop + searchBarHeight;
  // Moves the body so that the lower edge of the pressed panel meets the top of the results. With
  // panelBottom at 300 and resultsTop at 110 the shift is -190, so the body rises by 190.
  const bodyShift = origin ? resultsTop - origin.panelBottom : 0;
  // A body that rises would leave a gap below, so it is made taller by the same amount: a shift of
  // -190 gives 190. A downward shift needs nothing, and without a locked height the body fills its
  // layer by flex.
  const extraViewportHeight = lockedHeight === undefined ? 0 : Math.max(0, -bodyShift);
  // Keeps the same object until one of its parts changes, so content that compares props isn't
  // rendered anew for every typed letter. The progress runs through the shared value and causes no
  // render.
  const presentation = useMemo(
    () => ({
      progress,
      active: isActive,
      transitioning: isTransitioning,
      extraViewportHeight,
    }),
    [progress, isActive, isTransitioning, extraViewportHeight],
  );
  // Trimming only decides whether there are results to show: three spaces count as empty, yet
  // renderResults gets the text untrimmed. The query is kept until the closing animation has
  // ended, so the results can fade out instead of vanishing.
  const areResultsShown = query.trim() !== "" || (showResultsWhenEmpty && isActive);

  // Returning true marks the press as handled, so that it closes the search and doesn't also leave
  // the screen. The focus is part of the condition because this screen can stay mounted beneath
  // another one.
  useBackPress(() => {
    search.close();
    return true;
  }, isOpen && isFocused);
  useTabPress(search.close, isOpen);

  // The frame and its content move by the same distance in opposite directions. Halfway, with a
  // bar of 56, the frame stands at -28 and the content at +28, so the content keeps its place
  // while the clipped lower edge of the frame wipes over it. Changing one distance without the
  // other would make the content slide.
  const headerFrame = useAnimatedStyle(() => ({
    transform: [{ translateY: -barHeight * progress.get() }],
  }));
  const headerContent = useAnimatedStyle(() => ({
    transform: [{ translateY: barHeight * progress.get() }],
  }));
  const body = useAnimatedStyle(() => ({
    transform: [{ translateY: bodyShift * progress.get() }],
  }));
  const faded = useAnimatedStyle(() => ({ opacity: progress.get() }));
  // Both rectangles have to be relative to the same corner. The pill is already relative to the
  // shell, while the field is relative to its column, hence the searchTop passed along.
  const start = getCapsuleStart(origin?.pill, field, searchTop);
  // At progress 0 the capsule covers the pill, at 1 it lies on the field. A pill of 300 over a
  // field of 200 starts with scaleX 1.5 and has 1.25 at the halfway point. The translations come
  // before the scales, so the distances aren't scaled themselves.
  const capsule = useAnimatedStyle(() => {
    const rest = 1 - progress.get();
    return {
      transform: [
        { translateX: start.dx * rest },
        { translateY: start.dy * rest },
        { scaleX: 1 + (start.scaleX - 1) * rest },
        { scaleY: 1 + (start.scaleY - 1) * rest },
      ],
    };
  });
  // The field travels from corner to corner without scaling, which would distort its text. It
  // stays invisible up to 0.3 and then fades in: at 0.65 the opacity is 0.5.
  const movingField = useAnimatedStyle(() => {
    const rest = 1 - progress.get();
    return {
      opacity: interpolate(progress.get(), [0.3, 1], [0, 1], "clamp"),
      transform: [{ translateX: start.fieldX * rest }, { translateY: start.fieldY * rest }],
    };
  });

  // The order in the tree is the reading order, while zIndex decides what is drawn on top. The
  // body reports its height without the extra space, because the hook locks that figure and the
  // space is added again here: 600 locked and 190 extra are laid out as 790 and reported as 600.
  // Leaving out the subtraction would count the space twice at the next opening.
  return (
    <View ref={shell} testID={`${testIDPrefix}-shell`} style={styles.shell}>
      <Reachable isReachable={!isActive} style={styles.header}>
        <Animated.View
          testID={`${testIDPrefix}-navigation-header`}
          onLayout={({ nativeEvent: { layout } }) => setHeaderHeight(layout.height)}
          style={[styles.headerFrame, headerFrame]}
        >
          <Animated.View style={headerContent}>{props.header}</Animated.View>
        </Animated.View>
      </Reachable>
      {/* Drawn over the others, but read before the results. */}
      <Reachable isReachable={isOpen} style={[styles.searchLayer, { top: searchTop }]}>
        <Animated.View
          testID={`${testIDPrefix}-search`}
          onLayout={({ nativeEvent: { layout } }) => setSearchBarHeight(layout.height)}
          style={[styles.searchBar, faded]}
        >
          <View style={styles.searchColumn}>
            {field ? (
              <Animated.View
                testID={`${testIDPrefix}-search-capsule`}
                style={[
                  styles.capsule,
                  {
                    left: field.x,
                    top: field.y,
                    width: field.width,
                    height: field.height,
                    borderRadius: field.height / 2 - 2,
                  },
                  capsule,
                ]}
              />
            ) : null}
            <Animated.View testID={`${testIDPrefix}-search-field`} style={movingField}>
              <SearchBar
                testID={`${testIDPrefix}-search-input`}
                searchString={query}
                onInputChanged={search.setQuery}
                placeholder={placeholder}
                textInputRef={input}
                interactable={isActive}
                showCancel
                alwaysShowCancel
                onSearchCancel={search.close}
                onSearchClear={() => search.setQuery("")}
                onFieldLayout={(next) => setField((last) => (isSame(last, next) ? last : next))}
                containerStyle={styles.clear}
                fieldStyle={styles.clear}
              />
            </Animated.View>
          </View>
        </Animated.View>
      </Reachable>
      <Reachable isReachable={!areResultsShown} isBack={!isActive} style={styles.bodyLayer}>
        <Animated.View
          testID={`${testIDPrefix}-body`}
          onLayout={({ nativeEvent: { layout } }) =>
            search.setBodyHeight(layout.height - extraViewportHeight)
          }
          style={[
            lockedHeight === undefined
              ? styles.body
              : { height: lockedHeight + extraViewportHeight },
            body,
          ]}
        >
          {props.renderContent({ onSearch: search.onSearch, presentation })}
        </Animated.View>
      </Reachable>
      <Reachable
        isReachable={areResultsShown && isOpen}
        style={[styles.results, { top: resultsTop }, !areResultsShown && styles.unseen]}
      >
        <Animated.View
          testID={`${testIDPrefix}-search-results`}
          style={[styles.resultsPage, faded]}
        >
          <AppKeyboardAvoidingView keyboardVerticalOffset={resultsTop}>
            {areResultsShown ? props.renderResults(query) : null}
          </AppKeyboardAvoidingView>
        </Animated.View>
      </Reachable>
    </View>
  );
}

/**
 * With nothing measured yet, the first comparison is undefined against a number and ends the
 * chain, so the later lines can read from one directly. Keeping the old object for an equal layout
 * spares a render.
 */
const isSame = (one: LayoutRectangle | undefined, other: LayoutRectangle) =>
  one?.x === other.x &&
  one.y === other.y &&
  one.width === other.width &&
  one.height === other.height;

interface ReachableProps {
  isReachable: boolean;
  /** What has opened the search is there again, and takes the focus. */
  isBack?: boolean;
  style: React.ComponentProps<typeof View>["style"];
  children: ReactNode;
}

/** A layer that touch, keyboard and screen reader only get to while it is in front. */
function Reachable({ isReachable, isBack = isReachable, style, children }: ReachableProps) {
  // The same view is handed to both hooks, so what becomes inert and what gets the focus back is
  // one layer.
  const layer = useRef<View>(null);
  useInert(layer, !isReachable);
  // The body passes its own isBack: it can be reached again as soon as the query is emptied, but
  // must not take the focus from the input while the search is still active.
  useFocusAgain(layer, isBack);
  return (
    <View
      ref={layer}
      {...(isReachable ? undefined : hiddenFromScreenreadersProps)}
      style={[style, { pointerEvents: isReachable ? "auto" : "none" }]}
    >
      {children}
    </View>
  );
}

/**
 * The clipping of shell and headerFrame is part of the animation: it hides the raised body and the
 * header's lower edge. From the bottom up the layers are body 0, results 1, header 2 and search 3.
 */
const styles = StyleSheet.create({
  shell: { flex: 1, overflow: "hidden", backgroundColor: atomColors.N10White },
  header: { zIndex: 2 },
  headerFrame: { overflow: "hidden", backgroundColor: atomColors.N10White },
  bodyLayer: { flex: 1, zIndex: 0 },
  body: { flex: 1 },
  resultsPage: { flex: 1, backgroundColor: atomColors.N10White },
  results: { position: "absolute", left: 0, right: 0, bottom: 0, zIndex: 1 },
  unseen: { opacity: 0 },
  searchLayer: { position: "absolute", left: 0, right: 0, zIndex: 3 },
  searchBar: { backgroundColor: atomColors.N10White },
  searchColumn: { ...pageColumn },
  capsule: { position: "absolute", backgroundColor: atomColors.N30Platinum },
  clear: { backgroundColor: "transparent" },
});
