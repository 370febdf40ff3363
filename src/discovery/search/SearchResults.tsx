/*
 * Turns the state of useActiveSearch into a list, a spinner or a message that nothing was found.
 * The results are first filtered by the chosen pill, then mixed or given a survey, and the body is
 * picked from what remains. Results of the previous text stay visible while a new search runs, and
 * are dimmed only if it takes long. Opened phrases and collections are remembered through the
 * store if the parent wants that.
 */
import { type ReactNode, useEffect, useMemo, useState } from "react";
import { ScrollView, StyleSheet, View } from "react-native";
import { ContentGroupListRow } from "#/content/groups/ContentGroupListRow";
import { ContentListView } from "#/content/groups/ContentListView";
import type { PhraseListItem } from "#/content/phrasePairs";
import { PhraseList } from "#/content/phrases/PhraseList";
import { FoundCount } from "#/design/announcements/FoundCount";
import { ActivityIndicator } from "#/design/buttons/ActivityIndicator";
import { Pill } from "#/design/cards/Pill";
import { NoPhrasesFound } from "#/design/states/NoPhrasesFound";
import { designSystemSizes, pageColumn } from "#/design/tokens/sizes";
import { theme } from "#/design/tokens/theme";
import type { ContentGroup } from "#/services/records";
import { getSearchSurveyFunctions } from "#/state/searchSurveyRule";
import {
  addRecentSearch,
  selectSearchCounter,
  selectSearchSurveySettings,
} from "#/state/settingsSection";
import { useAppDispatch, useAppSelector } from "#/state/storeAccess";
import { useAppText } from "#/texts/appText";
import { buildMixedSearchResultItems } from "../searchEngine/buildMixedSearchResultItems";
import { addSearchSurveyToPhraseList } from "../survey/addSearchSurveyToPhraseList";
import { type ChosenPill, useActiveSearch } from "./useActiveSearch";

interface SearchResultsProps {
  search: ReturnType<typeof useActiveSearch>;
  /**
   * Passed into whichever body is drawn, so it stays available with results and without.
   */
  footer: React.ReactElement;
  addToPlaylistId?: number;
  showSearchSurvey: boolean;
  rememberOpened: boolean;
}

/** The search results: phrases and collections together, or only the type of the selected pill. */
export function SearchResults(props: SearchResultsProps) {
  const { search, footer, addToPlaylistId, showSearchSurvey, rememberOpened } = props;
  const { searchTerm, results, isAnswered, isLoading, source, pill } = search;
  const dispatch = useAppDispatch();
  const isAdding = addToPlaylistId !== undefined;
  // The second condition keeps the survey in place right after it was submitted. If that happened
  // at search 12, it stays while the counter is 12, and from 13 on showSurvey alone decides.
  const isSurveyAllowed = useAppSelector((state) => {
    const settings = selectSearchSurveySettings(state);
    return (
      getSearchSurveyFunctions().showSurvey(settings) ||
      settings.lastSubmittedSearchCount === selectSearchCounter(state)
    );
  });
  const isOutdated = useIsOutdated(isLoading, results !== undefined);
  // Results from any other source get no survey.
  const hasSurvey = showSearchSurvey && source === "intelligent_search" && isSurveyAllowed;

  const { items, groups, count } = useMemo(() => {
    // A chosen pill empties the other type, and without a pill both remain. results is undefined
    // before the first result, hence the fallbacks.
    const found = pill === "collections" ? [] : (results?.phrases ?? []);
    // Marks copies, because the phrase objects belong to the search results and must not be
    // changed here.
    const phrases = isAdding ? found.map((pair) => ({ ...pair, addToList: true as const })) : found;
    const groups = pill === "phrases" ? [] : (results?.contentGroups ?? []);
    let items: PhraseListItem[] = phrases;
    // Without a pill the two types are mixed and no survey is added. It appears only with the
    // phrases pill, and only if there is a phrase to go with it.
    if (!pill) items = buildMixedSearchResultItems(phrases, groups);
    else if (hasSurvey && phrases.length > 0) items = addSearchSurveyToPhraseList(phrases);
    // Counted from the two filtered lists, not from items, which may contain a survey or lack some
    // groups. Three phrases and two areas give 5.
    return { items, groups, count: phrases.length + groups.length };
  }, [results, isAdding, pill, hasSurvey]);

  // Shared by both lists below, so a collection is remembered the same way wherever it is pressed.
  const rememberGroup = ({ id }: ContentGroup) => {
    if (rememberOpened) dispatch(addRecentSearch({ type: "contentGroup", id }));
  };

  // The order of the tests matters. With the collections pill, items is empty and the second
  // branch draws the groups. The last branch is reached only without anything to show: it has a
  // spinner while loading, and the message only after an answer, so that it doesn't appear too
  // early.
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
  // Areas are never mixed with phrases, so the mixed list may be empty although there are results.
  else if (groups.length > 0)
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
  // FoundCount gets no number until the search has settled, so counts of outdated results aren't
  // passed on. The pills look at the unfiltered results: choosing one must not make the other
  // disappear.
  return (
    <>
      <FoundCount count={results && isAnswered && !isLoading ? count : undefined} />
      <SearchPills
        hasPhrases={!!results?.phrases.length}
        hasGroups={!!results?.contentGroups.length}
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

/** Most searches end sooner, and a spinner would only flash. */
const NOTICEABLE_MS = 600;

/** Whether results of an earlier text are still shown, because the new search is slow. */
function useIsOutdated(isLoading: boolean, hasResults: boolean): boolean {
  const [isSlow, setIsSlow] = useState(false);
  // The timer starts when loading begins and isn't restarted by further typing as long as
  // isLoading stays true. A search of 400 ms never dims the list, while one of 900 ms dims it for
  // the last 300.
  useEffect(() => {
    if (!isLoading) return;
    const timer = setTimeout(() => setIsSlow(true), NOTICEABLE_MS);
    // Runs when loading ends or the component goes away. Resetting isSlow here makes the next
    // search start undimmed with its full delay.
    return () => {
      clearTimeout(timer);
      setIsSlow(false);
    };
  }, [isLoading]);
  // Without earlier results there is nothing to dim, and the body already shows its own spinner.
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
  // Comes after the text hooks, which must run on every render.
  if (!hasPhrases && !hasGroups) return null;
  // Pressing the chosen pill calls onToggle too, so the owner of the state decides whether that
  // clears it.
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

/**
 * overOutdated lets touches through, so the dimmed list beneath the spinner can still be scrolled
 * and pressed.
 */
const styles = StyleSheet.create({
  body: { flex: 1 },
  outdated: { opacity: 0.3 },
  overOutdated: { position: "absolute", top: 32, alignSelf: "center", pointerEvents: "none" },
  pillLine: { ...pageColumn },
  pills: { gap: 8, paddingHorizontal: designSystemSizes.layout.gutter, paddingBottom: 4 },
  waiting: { alignItems: "center", paddingVertical: 32 },
});
