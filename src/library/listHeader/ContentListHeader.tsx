/*
 * Shows the top of a list screen in two forms: a coloured block with tile, title and details above
 * a button that looks like a search field, or the real search field alone. The screen owns the
 * search state and the query; this component asks for changes through callbacks and draws what
 * comes back as props. Opening, cancelling, the back press and the loss of the search bar all go
 * through `setSearch`, which keeps state, query and navigation header in step.
 */
import { useIsFocused, useNavigation } from "@react-navigation/native";
import { type ReactNode, useEffect, useEffectEvent } from "react";
import { Pressable, StyleSheet, View } from "react-native";
import { buttonColorSet } from "#/design/buttons/buttonStyles";
import { useHeaderScroll } from "#/design/headers/headerScroll";
import { HeaderWrapper } from "#/design/headers/HeaderWrapper";
import { SearchBar } from "#/design/inputs/SearchBar";
import { useBackPress } from "#/design/overlays/useBackPress";
import { useMediaQueries } from "#/design/text/useMediaQueries";
import type { ColorTheme } from "#/design/themes/colorThemes";
import { atomColors } from "#/design/tokens/atomColors";
import { atomShadows } from "#/design/tokens/atomShadows";
import { designSystemSizes, pageColumn } from "#/design/tokens/sizes";
import type { AppNavigation } from "#/routes/params";
import { useAppText } from "#/texts/appText";
import { ListIcon } from "../ListIcon";
import { FakeSearchBar } from "./FakeSearchBar";

export interface ContentListHeaderProps {
  /** A built-in picture's name or an address. */
  image?: string;
  /** Called when the user presses the image to change it. */
  onImagePress?: () => void;
  title: ReactNode;
  subTitle?: ReactNode;
  /** Shown below the title, such as a `ListActionBar`. */
  listInfoComponent?: ReactNode;
  colorTheme: ColorTheme;
  /** The search in this list is open. The screen keeps it, since it also shows other rows then. */
  isSearchActive: boolean;
  /**
   * Gets the state that is asked for. The header only changes form once the screen hands it back
   * as `isSearchActive`.
   */
  onSearchStateChange: (isActive: boolean) => void;
  /** Whether the search was open before. Then the button that opens it takes the focus when it closes. */
  hasSearched: boolean;
  /**
   * Called after `onSearchStateChange`, and only on opening.
   */
  onSearchActivated?: () => void;
  searchQuery: string;
  setSearchQuery: (query: string) => void;
  searchPlaceholder?: string;
  /**
   * True by default. If it turns false during a search, the search is ended.
   */
  showSearchBar?: boolean;
}

/** The coloured header of a list of phrases. During a search it only consists of the search field. */
export function ContentListHeader(props: ContentListHeaderProps) {
  const { colorTheme, searchQuery, setSearchQuery, searchPlaceholder = "" } = props;
  const { showSearchBar = true, isSearchActive } = props;
  const navigation = useNavigation<AppNavigation>();
  const isFocused = useIsFocused();
  // Attached to the line with tile and title, so it is that line's layout that gets reported, not
  // the whole header's.
  const { onTitleLayout } = useHeaderScroll();
  const { isLowScreen } = useMediaQueries();
  const { backgroundColor } = colorTheme.header;

  // Closing also empties the query; otherwise the old text would be back in the field at the next
  // opening.
  const setSearch = (isActive: boolean) => {
    props.onSearchStateChange(isActive);
    if (isActive) props.onSearchActivated?.();
    else setSearchQuery("");
    // The search field takes the header's place.
    navigation.setOptions({ headerShown: !isActive });
  };
  // A back press during a search closes the search, and `true` is the usual sign in React Native
  // that the press has been dealt with. It is only taken while the screen has the focus, so a
  // screen that lies under another one doesn't claim the press.
  useBackPress(() => {
    setSearch(false);
    return true;
  }, isSearchActive && isFocused);
  // `setSearch` is a new function on each render. The effect event calls the latest one without
  // being a dependency, so the effect below runs only when one of its two flags changes.
  const endSearch = useEffectEvent(() => setSearch(false));
  // Without the search bar there is no cancel button either, so a search left open here would keep
  // the navigation header hidden.
  useEffect(() => {
    if (isSearchActive && !showSearchBar) endSearch();
  }, [isSearchActive, showSearchBar]);

  // Both flags are needed: when the bar is taken away during a search, the full header is drawn at
  // once, even before the effect above has ended the search.
  if (isSearchActive && showSearchBar)
    return (
      <HeaderWrapper darkHeader specialLittleStylingRules={[styles.search, { backgroundColor }]}>
        <View style={styles.column}>
          <SearchBar
            searchString={searchQuery}
            onInputChanged={setSearchQuery}
            placeholder={searchPlaceholder}
            autoFocus
            showCancel
            alwaysShowCancel
            onSearchCancel={() => setSearch(false)}
            onSearchClear={() => setSearchQuery("")}
            cancelTextButtonColorTheme={{ ...colorTheme.button, text: textOnColor }}
            containerStyle={styles.searchBar}
            fieldStyle={styles.field}
          />
        </View>
      </HeaderWrapper>
    );

  // The colour has to reach beyond the block itself. `above` carries it upwards from the block's
  // top, and `upperHalf` puts it behind the upper half of the search button, which thus lies
  // across the lower edge of the colour. On a low screen the title and the details may share a
  // line.
  return (
    <View>
      <View style={{ backgroundColor }}>
        <View style={[styles.above, { backgroundColor }]} />
        <View
          style={[
            styles.column,
            styles.block,
            !showSearchBar && styles.withoutSearch,
            isLowScreen && styles.lowBlock,
          ]}
        >
          <View
            onLayout={onTitleLayout}
            style={[styles.titleLine, isLowScreen && styles.besideOthers]}
          >
            <Tile {...props} />
            <View style={isLowScreen ? styles.besideOthers : styles.title}>{props.title}</View>
          </View>
          {props.subTitle}
          {isLowScreen ? (
            <View style={styles.lowInfo}>{props.listInfoComponent}</View>
          ) : (
            props.listInfoComponent
          )}
        </View>
      </View>
      {showSearchBar ? (
        <View>
          <View style={[styles.upperHalf, { backgroundColor }]} />
          <View style={styles.column}>
            <FakeSearchBar
              slimDesign
              placeholder={searchPlaceholder}
              onPress={() => setSearch(true)}
              isBack={props.hasSearched}
              containerStyle={[styles.searchBar, isLowScreen && styles.lowSearchBar]}
              fieldStyle={[styles.field, atomShadows.two]}
            />
          </View>
        </View>
      ) : null}
    </View>
  );
}

/**
 * Draws the list's picture on a square, which is a button only if the image can be changed. It is
 * given all of the header's props and picks out the three it needs.
 */
function Tile({ image, onImagePress, colorTheme }: ContentListHeaderProps) {
  const { isTablet, isLowScreen } = useMediaQueries();
  const label = useAppText("changeIcon");
  // Comes after the hooks to keep their order. Without an image no room is held, so the title
  // moves to the start of its line.
  if (!image) return null;
  // The larger square needs a tablet whose screen isn't low. The icon takes half of the side, 30
  // of 60 or 24 of 48.
  const side = isTablet && !isLowScreen ? 60 : 48;
  const { background, icon } = colorTheme.header.iconColor;
  const style = [styles.tile, { width: side, height: side, backgroundColor: background.normal }];
  const picture = <ListIcon image={image} size={side / 2} color={icon.normal} />;
  // Without a handler it is a plain view, so that screen readers don't announce a button that does
  // nothing.
  return onImagePress ? (
    <Pressable role="button" aria-label={label} onPress={onImagePress} style={style}>
      {picture}
    </Pressable>
  ) : (
    <View style={style}>{picture}</View>
  );
}

const white = atomColors.N10White;
/**
 * Replaces the text colours in the theme's button colours for the cancel button, which stands on
 * the header's colour and not on white. The theme's other button colours stay as they are.
 */
const textOnColor = {
  primary: buttonColorSet([white], [atomColors.N30Platinum], [atomColors.N40LightGray]),
  secondary: buttonColorSet([white], [atomColors.N30Platinum], [atomColors.N40LightGray]),
};
const { gutter } = designSystemSizes.layout;

/**
 * `withoutSearch` makes up for the missing search bar with room below. `lowBlock` comes after it
 * in the style list, so on a low screen its bottom padding of 8 wins over the 16. In `above`,
 * `bottom: "100%"` sets the lower edge of the strip on the block's upper edge.
 */
const styles = StyleSheet.create({
  column: { ...pageColumn },
  /** Shows when the list is pulled down past its top. */
  above: { position: "absolute", left: 0, right: 0, bottom: "100%", height: 500 },
  block: { paddingHorizontal: gutter, paddingTop: 4, gap: 8 },
  withoutSearch: { paddingBottom: 16 },
  // On a phone that lies on its side all of it stands in one line, as long as the names fit: the list needs the room.
  lowBlock: {
    flexDirection: "row",
    flexWrap: "wrap",
    alignItems: "center",
    columnGap: 20,
    paddingBottom: 8,
  },
  besideOthers: { flexShrink: 1 },
  lowInfo: {
    flexDirection: "row",
    alignItems: "center",
    flexGrow: 1,
    flexShrink: 1,
    columnGap: 20,
  },
  lowSearchBar: { paddingVertical: 6 },
  titleLine: { flexDirection: "row", alignItems: "center", gap: 12 },
  title: { flex: 1 },
  tile: { alignItems: "center", justifyContent: "center", borderRadius: 8 },
  upperHalf: { position: "absolute", top: 0, left: 0, right: 0, height: "50%" },
  search: { paddingHorizontal: 0 },
  searchBar: { backgroundColor: "transparent" },
  field: { backgroundColor: white },
});
