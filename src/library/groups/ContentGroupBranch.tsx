/*
 * Lists the child groups of a branch and lets the user narrow them by pills or by a search. The
 * outer component resolves the group and its children from the store; the inner one holds the
 * search state and derives the shown children from it, first by name and then by pill. Without
 * search text the children appear in a plain list, and with it CollectionSearchResults takes over
 * and adds hits from elsewhere. Opening and closing both go through setSearch, which keeps text,
 * pills and keyboard in step.
 */
import { useMemo, useState } from "react";
import { StyleSheet, View } from "react-native";
import { ContentGroupListRow } from "#/content/groups/ContentGroupListRow";
import { ContentListView } from "#/content/groups/ContentListView";
import { AppImage } from "#/design/images/AppImage";
import { AppTextSecondary, SubScreenHeaderText } from "#/design/text/AppText";
import { atomColors } from "#/design/tokens/atomColors";
import { hiddenFromScreenreadersProps } from "#/design/tokens/hiddenFromScreenreadersProps";
import { designSystemSizes, pageColumn } from "#/design/tokens/sizes";
import { keyboard } from "#/platform/keyboard";
import type { ContentGroup } from "#/services/records";
import { useAppSelector } from "#/state/storeAccess";
import { selectNormalizedContentGroups } from "#/texts/contentGroupsSection";
import { useBranchPills } from "./branchPills";
import { CollectionSearchResults } from "./CollectionSearchResults";
import { FilterPills } from "./FilterPills";
import { MissingList } from "../MissingList";
import { SearchableTop } from "./SearchableTop";
import { useFilterPills } from "./useFilterPills";
import { useShownContentGroup } from "./useShownContentGroup";

/** The screen of a branch: a group of groups. */
export function ContentGroupBranchHoC() {
  const { contentGroup, addToPlaylistId } = useShownContentGroup();
  const groups = useAppSelector(selectNormalizedContentGroups);
  // Joins the sections into one list in their order. An id without a group in the store is
  // dropped, and one that occurs twice stays twice: sections [1, 2] and [2, 3] with 3 unknown give
  // 1, 2, 2. Without a content group the list is empty.
  const children = useMemo(
    () =>
      (contentGroup?.sections ?? [])
        .flatMap(({ childGroupIds }) => childGroupIds)
        .flatMap((id) => groups[id] ?? []),
    [contentGroup, groups],
  );
  return (
    <ContentGroupBranch
      contentGroup={contentGroup}
      contentGroupChildren={children}
      addToPlaylistId={addToPlaylistId}
    />
  );
}

interface ContentGroupBranchProps {
  /** Undefined while it is loading or missing. Then only the back button is shown. */
  contentGroup?: ContentGroup;
  contentGroupChildren: ContentGroup[];
  addToPlaylistId?: number;
}

/**
 * The hooks run even while the group is undefined, so their order stays the same once it arrives.
 */
function ContentGroupBranch(props: ContentGroupBranchProps) {
  const { contentGroup, contentGroupChildren, addToPlaylistId } = props;
  const [isSearching, setIsSearching] = useState(false);
  const [searchText, setSearchText] = useState("");
  // Blank input becomes an empty string, which each name includes. All children then pass the
  // filter below, and the plain list stays on screen although the search is open.
  const wanted = searchText.trim().toLowerCase();
  const { shown, onlyLabel, hasPills, clearPills, pillRow } = useFilterPills(
    useBranchPills(),
    contentGroupChildren.filter(({ displayName }) => displayName.toLowerCase().includes(wanted)),
  );
  // Judged by all children rather than the shown ones, so that subtitles don't come and go while
  // the user types. It is also true for an empty list.
  const hideSubTitle = contentGroupChildren.every(({ type }) => type === "Branch");

  // The pill row is hidden during a search, so a pill left selected would go on filtering without
  // a way to deselect it. Opening therefore clears the pills.
  const setSearch = (isOpen: boolean) => {
    setIsSearching(isOpen);
    if (isOpen) clearPills();
    else {
      // Without this the children would stay filtered by the old text after the search field has
      // gone.
      setSearchText("");
      keyboard.dismiss();
    }
  };

  // Without a group no search handler is passed on, and so the header has no search button.
  return (
    <View style={styles.screen}>
      <SearchableTop
        isSearching={isSearching}
        onSearchChange={contentGroup ? setSearch : undefined}
        searchText={searchText}
        setSearchText={setSearchText}
      >
        {contentGroup ? (
          <BranchTitle
            contentGroup={contentGroup}
            countLabel={onlyLabel}
            isCloseToPills={hasPills}
          />
        ) : null}
      </SearchableTop>
      {!contentGroup ? (
        <MissingList of="contentGroups" />
      ) : isSearching && wanted ? (
        <CollectionSearchResults
          query={searchText}
          collectionId={contentGroup.id}
          collectionChildren={contentGroupChildren}
          matchingChildren={shown}
          hideSubTitle={hideSubTitle}
          addToPlaylistId={addToPlaylistId}
        />
      ) : (
        <ContentListView
          data={shown}
          // A group can stand in a branch twice.
          keyExtractor={({ id }, place) => `${id} ${place}`}
          renderItem={({ item }) => (
            <ContentGroupListRow
              contentGroup={item}
              hideSubTitle={hideSubTitle}
              addToPlaylistId={addToPlaylistId}
            />
          )}
          keyboardShouldPersistTaps="handled"
          {...keyboard.dismissedByDrag}
          header={
            !isSearching && hasPills ? (
              <View style={styles.pills}>
                <FilterPills {...pillRow} />
              </View>
            ) : null
          }
        />
      )}
    </View>
  );
}

interface BranchTitleProps {
  contentGroup: ContentGroup;
  /**
   * The pills' single label, if there is one. It moves into the subtitle here.
   */
  countLabel?: string;
  isCloseToPills: boolean;
}

function BranchTitle({ contentGroup, countLabel, isCloseToPills }: BranchTitleProps) {
  const { displayName, secondaryText, squareImage } = contentGroup;
  // Missing or blank parts are left out together with their separator: " Basics " and "12 groups"
  // give "Basics · 12 groups", while a missing first part gives just "12 groups".
  const subtitle = [secondaryText?.trim(), countLabel].filter(Boolean).join(" · ");
  // The smaller bottom padding applies only if there is no subtitle and pills follow directly.
  return (
    <View style={[styles.title, !subtitle && isCloseToPills && styles.closeTitle]}>
      <View style={styles.texts}>
        <SubScreenHeaderText big>{displayName}</SubScreenHeaderText>
        {subtitle ? <AppTextSecondary>{subtitle}</AppTextSecondary> : null}
      </View>
      {squareImage ? (
        <View {...hiddenFromScreenreadersProps}>
          <AppImage name={squareImage} size={60} />
        </View>
      ) : null}
    </View>
  );
}

const { gutter } = designSystemSizes.layout;

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: atomColors.N10White },
  title: {
    ...pageColumn,
    flexDirection: "row",
    alignItems: "center",
    gap: 16,
    paddingHorizontal: gutter,
    paddingBottom: 16,
  },
  closeTitle: { paddingBottom: 4 },
  texts: { flex: 1, gap: 4 },
  pills: { ...pageColumn, paddingBottom: 8 },
});
