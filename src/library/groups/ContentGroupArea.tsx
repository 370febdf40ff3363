import { useNavigation } from "@react-navigation/native";
import { useLayoutEffect, useMemo, useState } from "react";
import { StyleSheet, View } from "react-native";
import { getContentGroupLabelIds } from "#/content/contentGroupLabels";
import type { PhrasePair } from "#/content/phrasePairs";
import { PhraseList } from "#/content/phrases/PhraseList";
import { usePhrases } from "#/content/usePhrases";
import { AppKeyboardAvoidingView } from "#/design/page/AppKeyboardAvoidingView";
import { AppTextPrimary, SubScreenHeaderText } from "#/design/text/AppText";
import { colorThemes } from "#/design/themes/colorThemes";
import { atomColors } from "#/design/tokens/atomColors";
import { designSystemSizes } from "#/design/tokens/sizes";
import { selectHighlightedContentLookup } from "#/discovery/contentHighlightSection";
import { setRecentlyUsedPlaylist } from "#/discovery/personalizationSection";
import type { AppNavigation } from "#/routes/params";
import type { ContentGroup } from "#/services/records";
import { useAppDispatch, useAppSelector } from "#/state/storeAccess";
import { useAppText } from "#/texts/appText";
import { ContentListHeader } from "../listHeader/ContentListHeader";
import { ListActionBar } from "../listHeader/ListActionBar";
import { useListActions } from "../listHeader/useListActions";
import { newPillLook } from "./branchPills";
import { ContentGroupFooterActions, DoneAddingButton } from "./ContentGroupFooter";
import {
  applyFilterPills,
  definePills,
  getAvailableFilterPills,
  newFilterKey,
} from "./filterPillRules";
import { FilterPills } from "./FilterPills";
import { useInListSearch } from "./useInListSearch";
import { useShownContentGroup } from "./useShownContentGroup";

/** The screen of an area: a group of phrases. */
export function ContentGroupAreaHoc() {
  const { contentGroup, addToPlaylistId } = useShownContentGroup();
  return contentGroup ? (
    <ContentGroupArea contentGroup={contentGroup} addToPlaylistId={addToPlaylistId} />
  ) : null;
}

interface ContentGroupAreaProps {
  contentGroup: ContentGroup;
  addToPlaylistId?: number;
}

const theme = colorThemes.area;

function ContentGroupArea({ contentGroup, addToPlaylistId }: ContentGroupAreaProps) {
  const { id, type, displayName, image } = contentGroup;
  const dispatch = useAppDispatch();
  const navigation = useNavigation<AppNavigation>();
  useLayoutEffect(
    () => navigation.setOptions({ headerTitle: displayName }),
    [navigation, displayName],
  );

  const labelIds = useMemo(() => getContentGroupLabelIds(contentGroup), [contentGroup]);
  const phrases = usePhrases(labelIds);
  const search = useInListSearch(phrases);
  const pills = useAreaPills();
  const [selectedPillKeys, setSelectedPillKeys] = useState<string[]>([]);
  const isAdding = addToPlaylistId !== undefined;
  const shown = useMemo(
    () => applyFilterPills(pills, selectedPillKeys, search.shownPhrases),
    [pills, selectedPillKeys, search.shownPhrases],
  );
  const rows = useMemo(
    () => (isAdding ? shown.map((pair) => ({ ...pair, addToList: true as const })) : shown),
    [isAdding, shown],
  );
  const newPhrases = useAppSelector((state) => selectHighlightedContentLookup(state).phrases);
  const newPhraseIds = useMemo(() => Object.keys(newPhrases).map(Number), [newPhrases]);
  const actions = useListActions(undefined, contentGroup);
  const offered = getAvailableFilterPills(pills, shown);
  const onlyPill = selectedPillKeys.length === 0 && offered.length === 1 ? offered[0] : undefined;

  return (
    <AppKeyboardAvoidingView>
      <PhraseList
        phrases={rows}
        searchResults={search.searchResults}
        isSearchActive={search.isSearchActive}
        specificColorTheme="area"
        addToPlaylistId={addToPlaylistId}
        newPhraseIds={newPhraseIds}
        extraLogInfo={{ searchQuery: search.loggedQuery, contentGroup: { id, type } }}
        onPhraseExpandedCallback={() =>
          dispatch(setRecentlyUsedPlaylist({ playlist: { type: "contentGroup", id } }))
        }
        phraseListHeaderComponent={
          <ContentListHeader
            {...search.headerProps}
            image={image}
            colorTheme={theme}
            title={
              <SubScreenHeaderText big style={{ color: atomColors.N10White }}>
                {displayName}
              </SubScreenHeaderText>
            }
            searchPlaceholder={useAppText("search")}
            onSearchActivated={() => setSelectedPillKeys([])}
            listInfoComponent={
              <>
                {onlyPill ? (
                  <AppTextPrimary>{onlyPill.label}</AppTextPrimary>
                ) : (
                  <View style={styles.pills}>
                    <FilterPills
                      pillDefinitions={pills}
                      collectionToFilter={shown}
                      selectedPillKeys={selectedPillKeys}
                      setSelectedPillKeys={setSelectedPillKeys}
                    />
                  </View>
                )}
                <ListActionBar
                  activeContentGroup={contentGroup}
                  phraseCount={phrases.length}
                  showPhraseCount={false}
                  isAddPhrasesToPlaylistMode={isAdding}
                  actions={actions}
                />
              </>
            }
          />
        }
        footerComponent={
          isAdding ? (
            <DoneAddingButton colorTheme={theme} />
          ) : (
            <ContentGroupFooterActions actions={actions} />
          )
        }
      />
    </AppKeyboardAvoidingView>
  );
}

function useAreaPills() {
  const newPhrases = useAppSelector((state) => selectHighlightedContentLookup(state).phrases);
  const texts = {
    onePhrase: useAppText("phrase_singular"),
    phrases: useAppText("phraseListCount"),
    oneNew: useAppText("newSingular"),
    new: useAppText("amount_new"),
  };
  const { onePhrase, phrases, oneNew, new: severalNew } = texts;
  return useMemo(
    () =>
      definePills<PhrasePair>([
        {
          key: "phrases",
          filterFunction: () => true,
          nameProps: {
            singular: onePhrase,
            plural: phrases,
            pluralAmountSubstitutionKey: "%phrase_count%",
          },
        },
        {
          key: newFilterKey,
          filterFunction: ({ sourceTranslation }) => !!newPhrases[sourceTranslation.id],
          nameProps: {
            singular: oneNew,
            plural: severalNew,
            pluralAmountSubstitutionKey: "%amount%",
          },
          ...newPillLook,
        },
      ]),
    [onePhrase, phrases, oneNew, severalNew, newPhrases],
  );
}

const styles = StyleSheet.create({
  /** They scroll to the very edges. */
  pills: { marginHorizontal: -designSystemSizes.layout.gutter },
});
