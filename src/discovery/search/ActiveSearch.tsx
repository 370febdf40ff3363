import { useNavigation } from "@react-navigation/native";
import { type ReactNode, useEffect, useMemo, useRef, useState } from "react";
import { ScrollView, StyleSheet, type TextInput, View } from "react-native";
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from "react-native-reanimated";
import { ContentGroupListRow } from "#/content/groups/ContentGroupListRow";
import { ContentListView } from "#/content/groups/ContentListView";
import type { PhraseListItem, PhrasePair } from "#/content/phrasePairs";
import { PhraseList } from "#/content/phrases/PhraseList";
import { usePhrases } from "#/content/usePhrases";
import { ActivityIndicator } from "#/design/buttons/ActivityIndicator";
import { Pill } from "#/design/cards/Pill";
import { useTabPress } from "#/design/expandingSearch/useTabPress";
import { SearchBar } from "#/design/inputs/SearchBar";
import { AppKeyboardAvoidingView } from "#/design/page/AppKeyboardAvoidingView";
import { NoPhrasesFound } from "#/design/states/NoPhrasesFound";
import { PhraseInitialEmptyState } from "#/design/states/PhraseInitialEmptyState";
import { atomColors } from "#/design/tokens/atomColors";
import { designSystemSizes, pageColumn } from "#/design/tokens/sizes";
import { theme } from "#/design/tokens/theme";
import { target } from "#/platform/target";
import { leaveScreen } from "#/routes/leaveScreen";
import type { AppNavigation } from "#/routes/params";
import type { ContentGroup } from "#/services/records";
import { getSearchSurveyFunctions } from "#/state/searchSurveyRule";
import {
  addRecentSearch,
  selectSearchCounter,
  selectSearchSurveySettings,
  selectTargetLocale,
  selectUserLocale,
} from "#/state/settingsSection";
import { useAppDispatch, useAppSelector } from "#/state/storeAccess";
import { useAppText } from "#/texts/appText";
import { selectDiscoverContentGroups } from "#/texts/contentEntryPointsSection";
import { buildMixedSearchResultItems } from "../searchEngine/buildMixedSearchResultItems";
import { VerifiedPhrasesBrowse } from "../feed/VerifiedPhrasesBrowse";
import { addSearchSurveyToPhraseList } from "../survey/addSearchSurveyToPhraseList";
import { DoneFooter } from "./DoneFooter";
import { RecentSearches } from "./RecentSearches";
import { type ChosenPill, useActiveSearch } from "./useActiveSearch";
import { useShownRecentSearches } from "./useShownRecentSearches";

interface ActiveSearchProps {
  /** The text of the screen around it. Without one the search has a field of its own. */
  resultsQuery?: string;
  showRecentSearches?: boolean;
  showSearchSurvey?: boolean;
  /** Phrases are being added to this playlist. */
  addToPlaylistId?: number;
  autoFocusSearchBar?: boolean;
}

/** Searches phrases and collections, once it is known in which languages. */
export function ActiveSearchHoc(props: ActiveSearchProps) {
  const hasLanguages = useAppSelector(
    (state) => !!selectUserLocale(state) && !!selectTargetLocale(state),
  );
  const phrases = usePhrases();
  return hasLanguages ? <ActiveSearch {...props} phrases={phrases} /> : null;
}

function ActiveSearch(props: ActiveSearchProps & { phrases: PhrasePair[] }) {
  const { phrases, resultsQuery, addToPlaylistId } = props;
  const { showRecentSearches = true, showSearchSurvey = true, autoFocusSearchBar = true } = props;
  const isHosted = resultsQuery !== undefined;
  const isAdding = addToPlaylistId !== undefined;
  const navigation = useNavigation<AppNavigation>();
  const search = useActiveSearch(phrases, resultsQuery);
  const { searchTerm, isSearching } = search;
  const input = useRef<TextInput>(null);
  const [isFocused, setIsFocused] = useState(autoFocusSearchBar);
  const [isEngaged, setIsEngaged] = useState(autoFocusSearchBar && !isAdding);
  const recentSearches = useShownRecentSearches(phrases);
  const feedEdge = useFeedEdge();

  const cancel = () => leaveScreen(navigation);
  const isFeedShown = !isSearching && !isHosted && !isAdding && !isEngaged;
  useTabPress(() => {
    if (isFeedShown) input.current?.focus();
    else cancel();
  }, !isHosted);

  const footer = isAdding ? <DoneFooter onDone={cancel} /> : <View />;
  const placeholder = useAppText("mainSearch_placeholder");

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
  return (
    <View style={styles.page}>
      {isHosted ? content : <AppKeyboardAvoidingView>{content}</AppKeyboardAvoidingView>}
    </View>
  );
}

interface SearchResultsProps {
  search: ReturnType<typeof useActiveSearch>;
  footer: React.ReactElement;
  addToPlaylistId?: number;
  showSearchSurvey: boolean;
  rememberOpened: boolean;
}

function SearchResults(props: SearchResultsProps) {
  const { search, footer, addToPlaylistId, showSearchSurvey, rememberOpened } = props;
  const { searchTerm, results, isAnswered, isLoading, source, pill } = search;
  const dispatch = useAppDispatch();
  const isAdding = addToPlaylistId !== undefined;
  const isSurveyAllowed = useAppSelector((state) => {
    const settings = selectSearchSurveySettings(state);
    return (
      getSearchSurveyFunctions().showSurvey(settings) ||
      settings.lastSubmittedSearchCount === selectSearchCounter(state)
    );
  });
  const isOutdated = useIsOutdated(isLoading, results !== undefined);
  const hasSurvey = showSearchSurvey && source === "intelligent_search" && isSurveyAllowed;

  const phrases = useMemo(
    () =>
      isAdding
        ? results?.phrases.map((pair) => ({ ...pair, addToList: true as const }))
        : results?.phrases,
    [results, isAdding],
  );
  const groups = results?.contentGroups;
  const items = useMemo((): PhraseListItem[] => {
    // A kind that was chosen for an earlier text hides nothing where this one has none of it.
    if (!phrases || (pill === "collections" && groups?.length)) return [];
    if (!pill) return buildMixedSearchResultItems(phrases, groups ?? []);
    return hasSurvey && phrases.length > 0 ? addSearchSurveyToPhraseList(phrases) : phrases;
  }, [phrases, groups, pill, hasSurvey]);

  const rememberGroup = ({ id }: ContentGroup) => {
    if (rememberOpened) dispatch(addRecentSearch({ type: "contentGroup", id }));
  };

  let body: ReactNode;
  if (items.length > 0)
    body = (
      <PhraseList
        phrases={items}
        specificColorTheme="area"
        footerComponent={footer}
        extraLogInfo={{ searchQuery: searchTerm, playlistId: addToPlaylistId }}
        addToPlaylistId={addToPlaylistId}
        onPhraseExpandedCallback={(id) => {
          if (rememberOpened) dispatch(addRecentSearch({ type: "phrase", id }));
        }}
        onContentGroupPressed={rememberGroup}
      />
    );
  // Areas of the library never stand among phrases, so they can be all that was found.
  else if (groups?.length)
    body = (
      <ContentListView
        data={groups}
        keyExtractor={({ id }) => String(id)}
        keyboardShouldPersistTaps="handled"
        renderItem={({ item }) => (
          <ContentGroupListRow
            contentGroup={item}
            addToPlaylistId={addToPlaylistId}
            onContentGroupPressed={rememberGroup}
          />
        )}
        ListFooterComponent={footer}
      />
    );
  else
    body = (
      <>
        <ScrollView
          keyboardShouldPersistTaps="handled"
          contentContainerStyle={isLoading ? styles.waiting : undefined}
        >
          {isLoading ? (
            <ActivityIndicator color={theme.primary} />
          ) : results && isAnswered ? (
            <NoPhrasesFound searchTerm={searchTerm} onlyNoResultText={isAdding} />
          ) : null}
        </ScrollView>
        {footer}
      </>
    );
  return (
    <>
      <SearchPills
        hasPhrases={!!phrases?.length}
        hasGroups={!!groups?.length}
        chosen={pill}
        onToggle={search.togglePill}
      />
      <View aria-busy={isLoading} style={styles.body}>
        <View style={[styles.body, isOutdated && styles.outdated]}>{body}</View>
        {isOutdated ? (
          <View style={styles.overOutdated}>
            <ActivityIndicator color={theme.primary} />
          </View>
        ) : null}
      </View>
    </>
  );
}

/** Most searches end before anybody notices. */
const NOTICEABLE_MS = 600;

/** Whether what is shown still answers an earlier text, since the present one takes its time. */
function useIsOutdated(isLoading: boolean, hasResults: boolean): boolean {
  const [isSlow, setIsSlow] = useState(false);
  useEffect(() => {
    if (!isLoading) return;
    const timer = setTimeout(() => setIsSlow(true), NOTICEABLE_MS);
    return () => {
      clearTimeout(timer);
      setIsSlow(false);
    };
  }, [isLoading]);
  return isSlow && hasResults;
}

interface SearchPillsProps {
  hasPhrases: boolean;
  hasGroups: boolean;
  chosen: ChosenPill | undefined;
  onToggle: (pill: ChosenPill) => void;
}

function SearchPills({ hasPhrases, hasGroups, chosen, onToggle }: SearchPillsProps) {
  const phrases = useAppText("phrases");
  const collections = useAppText("collections");
  if (!hasPhrases && !hasGroups) return null;
  const drawPill = (pill: ChosenPill, label: string) => (
    <Pill label={label} small selected={chosen === pill} onSelected={() => onToggle(pill)} />
  );
  return (
    <View style={styles.pillLine}>
      <ScrollView
        horizontal
        showsHorizontalScrollIndicator={false}
        keyboardShouldPersistTaps="handled"
        contentContainerStyle={styles.pills}
      >
        {hasPhrases ? drawPill("phrases", phrases) : null}
        {hasGroups ? drawPill("collections", collections) : null}
      </ScrollView>
    </View>
  );
}

/** Where to begin when nothing was searched for yet. */
function DiscoverCollections({ addToPlaylistId }: { addToPlaylistId?: number }) {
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

/** The line under the search field while the feed below it is scrolled. */
function useFeedEdge() {
  const opacity = useSharedValue(0);
  const style = useAnimatedStyle(() => ({ opacity: opacity.get() }));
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
  outdated: { opacity: 0.3 },
  overOutdated: { position: "absolute", top: 32, alignSelf: "center", pointerEvents: "none" },
  pillLine: { ...pageColumn },
  pills: { gap: 8, paddingHorizontal: designSystemSizes.layout.gutter, paddingBottom: 4 },
  waiting: { alignItems: "center", paddingVertical: 32 },
});
