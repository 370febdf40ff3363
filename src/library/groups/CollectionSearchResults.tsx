/*
 * Shows a collection's own matches first and the hits from the wider library below them, in one
 * scrolling phrase list. The caller passes in the children that already match, while the wider
 * hits come from useSearchResults and lose whatever belongs to the collection, so that a group
 * isn't listed in both sections. The own matches and both section headings sit in the list's
 * header; the outside hits are its rows.
 */
import { View } from "react-native";
import { FoundCount } from "#/design/announcements/FoundCount";
import { ContentGroupListRow } from "#/content/groups/ContentGroupListRow";
import type { PhraseListItem } from "#/content/phrasePairs";
import { PhraseList } from "#/content/phrases/PhraseList";
import { ListSearchSection } from "#/content/searchRows/ListSearchSection";
import { buildMixedSearchResultItems } from "#/discovery/searchEngine/buildMixedSearchResultItems";
import { useSearchResults } from "#/discovery/searchEngine/useSearchResults";
import type { ContentGroup } from "#/services/records";
import { addRecentSearch } from "#/state/settingsSection";
import { useAppDispatch, useAppSelector } from "#/state/storeAccess";
import { selectFilteredContentGroups } from "#/texts/contentGroupsSection";

interface CollectionSearchResultsProps {
  query: string;
  collectionId: number;
  /**
   * Used only to exclude groups from the outside hits, so it must hold all children, including
   * those that the name or a pill has filtered out of matchingChildren.
   */
  collectionChildren: readonly ContentGroup[];
  matchingChildren: readonly ContentGroup[];
  hideSubTitle: boolean;
  addToPlaylistId?: number;
}

/** Search results of a branch, followed by those of the rest of the library. */
export function CollectionSearchResults(props: CollectionSearchResultsProps) {
  const { query, collectionId, collectionChildren, matchingChildren, addToPlaylistId } = props;
  const dispatch = useAppDispatch();
  const groups = useAppSelector(selectFilteredContentGroups);
  const results = useSearchResults(query, groups);
  // A missing results object counts as neither searching nor failed.
  const { isSearching = false, failed = false } = results ?? {};
  // For collection 7 with children 8 and 9 this holds 7, 8 and 9. If the search then finds groups
  // 8 and 12, only 12 goes into the outside section.
  const own = new Set([collectionId, ...collectionChildren.map(({ id }) => id)]);
  const phrases = results?.phrases ?? [];
  // In the adding mode the phrases are copied with an addToList mark, which leaves the search
  // results themselves unchanged.
  const others: PhraseListItem[] = buildMixedSearchResultItems(
    addToPlaylistId === undefined
      ? phrases
      : phrases.map((pair) => ({ ...pair, addToList: true as const })),
    (results?.contentGroups ?? []).filter(({ id }) => !own.has(id)),
  );
  const rememberGroup = ({ id }: ContentGroup) =>
    void dispatch(addRecentSearch({ type: "contentGroup", id }));

  // The trimmed query is the list's key, so a different query mounts a new list without the old
  // one's state, while a trailing space keeps it. The count stays undefined during a search;
  // afterwards 3 own matches and 5 others give 8.
  return (
    <>
      <FoundCount count={isSearching ? undefined : matchingChildren.length + others.length} />
      <PhraseList
        key={query.trim()}
        phrases={others}
        specificColorTheme="area"
        addToPlaylistId={addToPlaylistId}
        extraLogInfo={{ searchQuery: query }}
        onContentGroupPressed={rememberGroup}
        onPhraseExpandedCallback={(id) => dispatch(addRecentSearch({ type: "phrase", id }))}
        phraseListHeaderComponent={
          <View>
            <ListSearchSection
              section="current"
              titleKey="collectionSearch_inThisCollection"
              empty={matchingChildren.length === 0}
            />
            {matchingChildren.map((child, place) => (
              <ContentGroupListRow
                key={`${child.id} ${place}`}
                contentGroup={child}
                hideSubTitle={props.hideSubTitle}
                addToPlaylistId={addToPlaylistId}
                onContentGroupPressed={rememberGroup}
              />
            ))}
            {others.length > 0 || isSearching || failed ? (
              <ListSearchSection
                section="outside"
                empty={others.length === 0}
                loading={isSearching}
                failed={failed}
              />
            ) : null}
          </View>
        }
      />
    </>
  );
}
