import { StackActions, useNavigation } from "@react-navigation/native";
import { useMemo } from "react";
import { StyleSheet, View } from "react-native";
import { ContentGroupListRow } from "#/content/groups/ContentGroupListRow";
import { runWhenKeyboardIsHidden } from "#/content/groups/runWhenKeyboardIsHidden";
import { PhraseList } from "#/content/phrases/PhraseList";
import { ListSearchSection } from "#/content/searchRows/ListSearchSection";
import { FoundCount } from "#/design/announcements/FoundCount";
import { Announced } from "#/design/announcements/Announced";
import { ActivityIndicator } from "#/design/buttons/ActivityIndicator";
import { NoPhrasesFound } from "#/design/states/NoPhrasesFound";
import { AppTextSecondary } from "#/design/text/AppText";
import { designSystemSizes, pageColumn } from "#/design/tokens/sizes";
import { theme } from "#/design/tokens/theme";
import { buildMixedSearchResultItems } from "#/discovery/searchEngine/buildMixedSearchResultItems";
import { getLibrarySearchMatches } from "#/discovery/searchEngine/getLibrarySearchMatches";
import { useSearchResults } from "#/discovery/searchEngine/useSearchResults";
import { selectYourLibraryItems } from "#/organization/accountSection";
import type { AppNavigation } from "#/routes/params";
import { Routes } from "#/routes/routes";
import type { ContentGroup, Playlist } from "#/services/records";
import { addRecentSearch } from "#/state/settingsSection";
import { useAppDispatch, useAppSelector } from "#/state/storeAccess";
import { openPlaylistActionsBottomSheet } from "#/state/uiSection";
import { useAppText } from "#/texts/appText";
import { selectFilteredContentGroups } from "#/texts/contentGroupsSection";
import { useFeatureFlag } from "#/texts/useFeatureFlag";
import { YourLibraryRow } from "../items/YourLibraryRow";
import { selectClinicPlaylists, selectDevicePlaylists } from "../playlistsSection";

/** The user's own lists with a matching name, followed by the results of the whole library. */
export function LibrarySearchResults({ query }: { query: string }) {
  const dispatch = useAppDispatch();
  const groups = useAppSelector(selectFilteredContentGroups);
  const personalPlaylists = useAppSelector(selectDevicePlaylists);
  const clinicPlaylists = useAppSelector(selectClinicPlaylists);
  const starredGroups = useStarredGroups(groups);
  const results = useSearchResults(query, groups);
  const sharedList = useAppText("sharedList");

  const { personal, saved, clinic, api } = getLibrarySearchMatches(query, {
    personalPlaylists,
    clinicPlaylists,
    starredGroups,
    foundGroups: results?.contentGroups ?? [],
  });
  const others = buildMixedSearchResultItems(results?.phrases ?? [], api);
  const count = personal.length + saved.length + clinic.length + others.length;

  return (
    <>
      <FoundCount count={results && !results.isSearching ? count : undefined} />
      <PhraseList
        key={query.trim()}
        phrases={others}
        specificColorTheme="area"
        extraLogInfo={{ searchQuery: query }}
        onPhraseExpandedCallback={(id) => dispatch(addRecentSearch({ type: "phrase", id }))}
        onContentGroupPressed={({ id }) => dispatch(addRecentSearch({ type: "contentGroup", id }))}
        phraseListHeaderComponent={
          <View style={pageColumn}>
            {personal.map((playlist) => (
              <PlaylistRow key={playlist.id} playlist={playlist} />
            ))}
            {saved.map((group) => (
              <ContentGroupListRow key={group.id} contentGroup={group} starred />
            ))}
            {clinic.map((playlist) => (
              <PlaylistRow
                key={playlist.id}
                playlist={playlist}
                typeLabel={sharedList}
                isClinicPlaylist
              />
            ))}
            {others.length > 0 ? <ListSearchSection section="outside" empty={false} /> : null}
          </View>
        }
        footerComponent={
          <SearchEnd
            isSearching={results?.isSearching === true}
            hasFailed={results?.failed === true}
            unmatchedQuery={count === 0 ? query : undefined}
          />
        }
      />
    </>
  );
}

function useStarredGroups(groups: readonly ContentGroup[]): ContentGroup[] {
  const canStar = useFeatureFlag({ appTextKey: "featureFlag_starredPlaylists" });
  const items = useAppSelector(selectYourLibraryItems);
  return useMemo(() => {
    const starredIds = new Set(canStar ? items.map(({ contentGroupId }) => contentGroupId) : []);
    return groups.filter(({ id }) => starredIds.has(id));
  }, [canStar, items, groups]);
}

interface PlaylistRowProps {
  playlist: Playlist;
  typeLabel?: string;
  isClinicPlaylist?: boolean;
}

function PlaylistRow({ playlist, typeLabel, isClinicPlaylist = false }: PlaylistRowProps) {
  const navigation = useNavigation<AppNavigation>();
  const dispatch = useAppDispatch();
  const { id, name, labels, imageUrl } = playlist;
  return (
    <YourLibraryRow
      title={name}
      typeLabel={typeLabel}
      labelIds={labels}
      image={imageUrl}
      onPress={() =>
        runWhenKeyboardIsHidden(() => {
          // Ignores the second of two quick presses: the opened screen is already in front.
          if (navigation.isFocused())
            navigation.dispatch(StackActions.push(Routes.PlaylistExternal, { playlistId: id }));
        })
      }
      onActionsPress={() =>
        runWhenKeyboardIsHidden(() => {
          dispatch(
            openPlaylistActionsBottomSheet({
              playlistId: id,
              isClinicPlaylist,
              playlistToCopy: { name, labelsIds: labels },
            }),
          );
        })
      }
    />
  );
}

interface SearchEndProps {
  isSearching: boolean;
  hasFailed: boolean;
  /** The query, if it has no results at all. */
  unmatchedQuery: string | undefined;
}

function SearchEnd({ isSearching, hasFailed, unmatchedQuery }: SearchEndProps) {
  const failure = useAppText("genericError_withTryAgain");
  if (isSearching)
    return (
      <View style={styles.waiting}>
        <ActivityIndicator color={theme.primary} />
      </View>
    );
  if (hasFailed)
    return (
      <Announced text={failure} isUrgent style={styles.failure}>
        <AppTextSecondary>{failure}</AppTextSecondary>
      </Announced>
    );
  if (unmatchedQuery === undefined) return null;
  return <NoPhrasesFound searchTerm={unmatchedQuery} onlyNoResultText />;
}

const styles = StyleSheet.create({
  waiting: { alignItems: "center", paddingVertical: 24 },
  failure: {
    ...pageColumn,
    paddingHorizontal: designSystemSizes.layout.gutter,
    paddingVertical: 24,
  },
});
