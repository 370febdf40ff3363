/*
 * Runs the search for phrases and collections and decides what fills the screen while nothing is
 * being searched. It works inside a surrounding screen that supplies the query, on its own with a
 * search field, or as a picker that adds phrases to a playlist. useActiveSearch takes the phrases
 * and the query, and its result goes on to SearchResults as soon as a search is under way. Until
 * then focus, mode and recent searches select the idle content.
 */
import { useNavigation } from "@react-navigation/native";
import { type ReactNode, useRef, useState } from "react";
import { ScrollView, StyleSheet, type TextInput, View } from "react-native";
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from "react-native-reanimated";
import { ContentGroupListRow } from "#/content/groups/ContentGroupListRow";
import { ContentListView } from "#/content/groups/ContentListView";
import type { PhrasePair } from "#/content/phrasePairs";
import { DoneFooter } from "#/content/phrases/DoneFooter";
import { usePhrases } from "#/content/usePhrases";
import { useTabPress } from "#/design/expandingSearch/useTabPress";
import { SearchBar } from "#/design/inputs/SearchBar";
import { AppKeyboardAvoidingView } from "#/design/page/AppKeyboardAvoidingView";
import { PhraseInitialEmptyState } from "#/design/states/PhraseInitialEmptyState";
import { atomColors } from "#/design/tokens/atomColors";
import { pageColumn } from "#/design/tokens/sizes";
import { target } from "#/platform/target";
import { leaveScreen } from "#/routes/leaveScreen";
import type { AppNavigation } from "#/routes/params";
import { selectTargetLocale, selectUserLocale } from "#/state/settingsSection";
import { useAppSelector } from "#/state/storeAccess";
import { useAppText } from "#/texts/appText";
import { selectDiscoverContentGroups } from "#/texts/contentEntryPointsSection";
import { VerifiedPhrasesBrowse } from "../feed/VerifiedPhrasesBrowse";
import { RecentSearches } from "./RecentSearches";
import { useActiveSearch } from "./useActiveSearch";
import { useShownRecentSearches } from "./useShownRecentSearches";
import { SearchResults } from "./SearchResults";

interface ActiveSearchProps {
  /** The query of the surrounding screen. Without it the search has its own field. */
  resultsQuery?: string;
  /**
   * Also decides whether results that are opened now get remembered as recent searches.
   */
  showRecentSearches?: boolean;
  showSearchSurvey?: boolean;
  /** Phrases are being added to this playlist. */
  addToPlaylistId?: number;
  /**
   * Besides focusing the field, this sets the starting state: with false and no playlist, the feed
   * comes first.
   */
  autoFocusSearchBar?: boolean;
}

/** The search for phrases and collections, shown once both languages are known. */
export function ActiveSearchHoc(props: ActiveSearchProps) {
  // The selector yields a plain boolean, so switching from one known language to another causes no
  // new render through it. ActiveSearch is mounted only once both are known, and its state starts
  // then.
  const hasLanguages = useAppSelector(
    (state) => !!selectUserLocale(state) && !!selectTargetLocale(state),
  );
  const phrases = usePhrases();
  return hasLanguages ? <ActiveSearch {...props} phrases={phrases} /> : null;
}

function ActiveSearch(props: ActiveSearchProps & { phrases: PhrasePair[] }) {
  const { phrases, resultsQuery, addToPlaylistId } = props;
  const { showRecentSearches = true, showSearchSurvey = true, autoFocusSearchBar = true } = props;
  // Tested against undefined, so a surrounding screen with an empty query still counts as host.
  const isHosted = resultsQuery !== undefined;
  const isAdding = addToPlaylistId !== undefined;
  const navigation = useNavigation<AppNavigation>();
  const search = useActiveSearch(phrases, resultsQuery);
  const { searchTerm, isSearching } = search;
  const input = useRef<TextInput>(null);
  // Starts true when focus is requested, so the first render already shows what belongs to a
  // focused field.
  const [isFocused, setIsFocused] = useState(autoFocusSearchBar);
  // Unlike isFocused, this isn't reset on blur. Once the field has been used the feed stays away
  // until the component is mounted anew. It remains false while phrases are being added.
  const [isEngaged, setIsEngaged] = useState(autoFocusSearchBar && !isAdding);
  const recentSearches = useShownRecentSearches(phrases);
  const feedEdge = useFeedEdge();

  const cancel = () => leaveScreen(navigation);
  // All four conditions are needed: the feed gives way to a search, a host, a playlist being
  // filled and a field that has been used.
  const isFeedShown = !isSearching && !isHosted && !isAdding && !isEngaged;
  // While the feed is shown, pressing the tab moves into the search field. In the other states it
  // leaves the screen, just like the cancel button.
  useTabPress(() => {
    if (isFeedShown) input.current?.focus();
    else cancel();
  }, !isHosted);

  // An empty View rather than null, because SearchResults requires an element as its footer.
  const footer = isAdding ? <DoneFooter /> : <View />;
  const placeholder = useAppText("mainSearch_placeholder");

  // The order of the branches matters. When adding from the overlay, the field starts without
  // focus, so collections are shown. Focusing it makes the first test fail, the feed is ruled out
  // by isAdding, recent searches are switched off there, and StartOfSearch remains. Blurring
  // brings the collections back.
  let idle: ReactNode;
  if (isAdding && !isFocused) idle = <DiscoverCollections addToPlaylistId={addToPlaylistId} />;
  else if (isFeedShown) idle = <VerifiedPhrasesBrowse onScroll={feedEdge.onScroll} />;
  else if (showRecentSearches && recentSearches.length > 0)
    idle = <RecentSearches items={recentSearches} />;
  else idle = <StartOfSearch isAdding={isAdding} />;

  const content = (
    <>
      {isHosted ? null : (
        <View style={styles.top}>
          <SearchBar
            testID="phrase-search-input"
            textInputRef={input}
            searchString={searchTerm}
            onInputChanged={search.setOwnText}
            onSearchClear={() => search.setOwnText("")}
            onSearchCancel={cancel}
            showCancel={!isAdding}
            alwaysShowCancel={isEngaged}
            placeholder={placeholder}
            focusedPlaceholder=""
            autoFocus={autoFocusSearchBar && target !== "ios"}
            onFocus={() => {
              setIsFocused(true);
              // A focus while adding must not count as engagement, since that would make the field
              // always show its cancel button.
              if (!isAdding) setIsEngaged(true);
            }}
            onBlur={() => setIsFocused(false)}
            containerStyle={styles.searchBar}
          />
          {isFeedShown ? <Animated.View style={[styles.edge, feedEdge.style]} /> : null}
        </View>
      )}
      {isSearching ? (
        <SearchResults
          search={search}
          footer={footer}
          addToPlaylistId={addToPlaylistId}
          showSearchSurvey={showSearchSurvey}
          rememberOpened={showRecentSearches}
        />
      ) : (
        <>
          <View style={styles.body}>{idle}</View>
          {footer}
        </>
      )}
    </>
  );
  // A hosted search leaves the handling of the keyboard to the surrounding screen, just as it has
  // no field of its own.
  return (
    <View style={styles.page}>
      {isHosted ? content : <AppKeyboardAvoidingView>{content}</AppKeyboardAvoidingView>}
    </View>
  );
}

/** Collections that are shown before the first search. */
function DiscoverCollections({ addToPlaylistId }: { addToPlaylistId?: number }) {
  // Each row gets the playlist's id, so the adding goes on from the collection.
  const groups = useAppSelector(selectDiscoverContentGroups);
  return (
    <ContentListView
      data={groups}
      keyExtractor={({ id }) => String(id)}
      renderItem={({ item }) => (
        <ContentGroupListRow contentGroup={item} addToPlaylistId={addToPlaylistId} />
      )}
    />
  );
}

function StartOfSearch({ isAdding }: { isAdding: boolean }) {
  return (
    <ScrollView keyboardShouldPersistTaps="handled">
      <PhraseInitialEmptyState
        headerText={useAppText(isAdding ? "playlists_addPhrases" : "search_discover_content")}
        text={useAppText("search_discover_empty_state")}
      />
    </ScrollView>
  );
}

/** Shows a line under the search field while the feed is scrolled. */
function useFeedEdge() {
  // A shared value lets the line fade without rendering the search again on each scroll event.
  const opacity = useSharedValue(0);
  const style = useAnimatedStyle(() => ({ opacity: opacity.get() }));
  // Only the sign of the offset counts: 12 fades the line in, while 0 or a negative value from
  // pulling past the top fades it out.
  const onScroll = (offset: number) =>
    opacity.set(withTiming(offset > 0 ? 1 : 0, { duration: 80 }));
  return { style, onScroll };
}

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: atomColors.N10White },
  top: { backgroundColor: atomColors.N10White },
  searchBar: { ...pageColumn },
  edge: { height: 1, backgroundColor: atomColors.N30Platinum },
  body: { flex: 1 },
});
