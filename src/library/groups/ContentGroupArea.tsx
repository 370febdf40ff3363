/*
 * Shows the phrases of an area with a search and a row of filter pills. The group's label ids lead
 * to its phrases; these pass through the search first and the pills second, and toRows turns what
 * is left into list rows. The adding mode, taken from usePhraseGroup, swaps the footer and is
 * passed on to the action bar. The pills are defined at the bottom from translated texts and the
 * lookup of highlighted phrases.
 */
import { useMemo } from "react";
import { StyleSheet, View } from "react-native";
import { getContentGroupLabelIds } from "#/content/contentGroupLabels";
import type { PhrasePair } from "#/content/phrasePairs";
import { DoneFooter } from "#/content/phrases/DoneFooter";
import { usePhrases } from "#/content/usePhrases";
import { AppTextPrimary } from "#/design/text/AppText";
import { designSystemSizes } from "#/design/tokens/sizes";
import { selectHighlightedContentLookup } from "#/discovery/contentHighlightSection";
import type { ContentGroup } from "#/services/records";
import { useAppSelector } from "#/state/storeAccess";
import { useAppText } from "#/texts/appText";
import { ListActionBar } from "../listHeader/ListActionBar";
import { SearchablePhraseList } from "../listHeader/SearchablePhraseList";
import { useInListSearch } from "../listHeader/useInListSearch";
import { newPillLook } from "./branchPills";
import { MissingList } from "../MissingList";
import { ContentGroupFooterActions } from "./ContentGroupFooterActions";
import { definePills, newFilterKey } from "./filterPillRules";
import { FilterPills } from "./FilterPills";
import { useFilterPills } from "./useFilterPills";
import { usePhraseGroup } from "./usePhraseGroup";
import { useShownContentGroup } from "./useShownContentGroup";

/** The screen of an area: a group of phrases. */
export function ContentGroupAreaHoc() {
  // The group is resolved here, so that the inner component and its hooks can rely on having one.
  const { contentGroup, addToPlaylistId } = useShownContentGroup();
  return contentGroup ? (
    <ContentGroupArea contentGroup={contentGroup} addToPlaylistId={addToPlaylistId} />
  ) : (
    <MissingList of="contentGroups" />
  );
}

interface ContentGroupAreaProps {
  contentGroup: ContentGroup;
  addToPlaylistId?: number;
}

function ContentGroupArea({ contentGroup, addToPlaylistId }: ContentGroupAreaProps) {
  const { id, type, displayName, image } = contentGroup;
  const { isAdding, actions, toRows, rememberUse } = usePhraseGroup(contentGroup, addToPlaylistId);

  // Memoized so that usePhrases gets the same array until the group changes.
  const labelIds = useMemo(() => getContentGroupLabelIds(contentGroup), [contentGroup]);
  const phrases = usePhrases(labelIds);
  const search = useInListSearch(phrases);
  // The pills work on the search's result, not on all phrases, so their selection narrows what the
  // search text has left.
  const { shown, onlyLabel, clearPills, pillRow } = useFilterPills(
    useAreaPills(),
    search.shownPhrases,
  );
  const newPhrases = useAppSelector((state) => selectHighlightedContentLookup(state).phrases);
  // Object keys are strings even where ids are numbers, so "42" is turned back into 42 for the
  // list.
  const newPhraseIds = useMemo(() => Object.keys(newPhrases).map(Number), [newPhrases]);

  // Opening the search clears the pills, so it starts from the whole area. The action bar gets the
  // count of all phrases, which neither search nor pills change. If the pills come down to a
  // single label, that is shown as plain text instead of a row.
  return (
    <SearchablePhraseList
      phrases={toRows(shown)}
      search={search}
      specificColorTheme="area"
      addToPlaylistId={addToPlaylistId}
      newPhraseIds={newPhraseIds}
      extraLogInfo={{ contentGroup: { id, type } }}
      onPhraseExpandedCallback={rememberUse}
      header={{
        image,
        title: displayName,
        onSearchActivated: clearPills,
        listInfoComponent: (
          <>
            {onlyLabel === undefined ? (
              <View style={styles.pills}>
                <FilterPills {...pillRow} />
              </View>
            ) : (
              <AppTextPrimary>{onlyLabel}</AppTextPrimary>
            )}
            <ListActionBar
              activeContentGroup={contentGroup}
              phraseCount={phrases.length}
              showPhraseCount={false}
              isAddPhrasesToPlaylistMode={isAdding}
              actions={actions}
            />
          </>
        ),
      }}
      footerComponent={
        isAdding ? (
          <DoneFooter colorTheme="area" />
        ) : (
          <ContentGroupFooterActions actions={actions} />
        )
      }
    />
  );
}

/**
 * Builds the two pill definitions of an area: one that accepts all phrases and one for the new
 * ones.
 */
function useAreaPills() {
  const newPhrases = useAppSelector((state) => selectHighlightedContentLookup(state).phrases);
  const texts = {
    onePhrase: useAppText("phrase_singular"),
    phrases: useAppText("phraseListCount"),
    oneNew: useAppText("newSingular"),
    new: useAppText("amount_new"),
  };
  // The texts object is new on each render, so its strings are taken out to serve as dependencies.
  // They compare by value and keep the memo intact until a translation changes.
  const { onePhrase, phrases, oneNew, new: severalNew } = texts;
  return useMemo(
    () =>
      definePills<PhrasePair>([
        {
          key: "phrases",
          // Accepts everything, so this pill's share is the whole collection it is given.
          filterFunction: () => true,
          nameProps: {
            singular: onePhrase,
            plural: phrases,
            pluralAmountSubstitutionKey: "%phrase_count%",
          },
        },
        {
          key: newFilterKey,
          // The lookup is keyed by the id of the source translation. An id without an entry gives
          // undefined, which the double negation turns into false.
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

/**
 * The negative margin cancels the gutter around the row. FilterPills adds the same gutter inside
 * its scrolling content, so the first pill still lines up with the text while the others can
 * scroll to the edge.
 */
const styles = StyleSheet.create({
  /** They scroll to the very edges. */
  pills: { marginHorizontal: -designSystemSizes.layout.gutter },
});
