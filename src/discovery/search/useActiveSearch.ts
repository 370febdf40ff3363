/*
 * Turns the typed text into results for a search view. The text comes from the host or the view's
 * own field, settles after a pause, and goes with the current content to a `SearchRuns`, whose
 * watched state is then matched with the phrases and groups in the store or props. Blank text
 * clears the results without waiting for the pause, a change of packages drops the stored answers,
 * and unmounting cancels the running search.
 */
import { useEffect, useEffectEvent, useMemo, useRef, useState } from "react";
import type { PhrasePair } from "#/content/phrasePairs";
import { SEARCH_API_V2_FEATURE_FLAG_KEY } from "#/services/remoteConfig";
import {
  selectSearchCounter,
  selectTargetLocale,
  selectUserLanguage,
  selectUserLocale,
  setSearchCount,
  setSearchQuery,
} from "#/state/settingsSection";
import { useAppSelector } from "#/state/storeAccess";
import { getStore } from "#/state/storeHandle";
import { selectFilteredContentGroups } from "#/texts/contentGroupsSection";
import { serializeEnabledPackageKeys } from "#/texts/contentPackages";
import { selectEffectivePackageKeys } from "#/texts/packagesInForce";
import { useFeatureFlag } from "#/texts/useFeatureFlag";
import { useWatched } from "#/platform/Watched";
import { search } from "../searchEngine/search";
import { takeFound, TYPING_PAUSE_MS } from "../searchEngine/takeFound";
import { SearchRuns } from "./SearchRuns";

export type ChosenPill = "phrases" | "collections";

const selectPackages = (state: Parameters<typeof selectEffectivePackageKeys>[0]) =>
  serializeEnabledPackageKeys(selectEffectivePackageKeys(state));

/** Debounces the typed text. */
function useSettledText(text: string): string {
  // Starts empty, so a text that is there at the first render also waits for the pause.
  const [settled, setSettled] = useState("");
  useEffect(() => {
    const timer = setTimeout(() => setSettled(text.trim()), TYPING_PAUSE_MS);
    // Each change of the text starts the pause anew, so only the last one of a quick series
    // settles.
    return () => clearTimeout(timer);
  }, [text]);
  return settled;
}

/** The query and its results. Without `resultsQuery` the view has its own search field. */
export function useActiveSearch(phrases: PhrasePair[], resultsQuery: string | undefined) {
  const [runs] = useState(() => new SearchRuns(search));
  const { found, query, isLoading, source } = useWatched(runs.state);
  const [ownText, setOwnText] = useState("");
  const [pill, setPill] = useState<ChosenPill>();
  const isHosted = resultsQuery !== undefined;
  const searchTerm = resultsQuery ?? ownText;
  const isBlank = !searchTerm.trim();

  const contentGroups = useAppSelector(selectFilteredContentGroups);
  const userLanguage = useAppSelector(selectUserLanguage);
  const userLocale = useAppSelector(selectUserLocale);
  const targetLocale = useAppSelector(selectTargetLocale);
  const useVersion2 = useFeatureFlag({ flagKey: SEARCH_API_V2_FEATURE_FLAG_KEY });
  const packages = useAppSelector(selectPackages);
  const settled = useSettledText(searchTerm);
  // False while "pain" is settled and "pain l" is typed. It turns true again without a new settled
  // text if the user goes back to "pain", so the search effect depends on it too.
  const isSettled = searchTerm.trim() === settled;

  useEffect(() => {
    if (!settled) return;
    const { dispatch, getState } = getStore();
    // Only the settled text is a dependency here, so a search repeated for another language or new
    // content isn't counted again.
    dispatch(setSearchCount(selectSearchCounter(getState()) + 1));
    dispatch(setSearchQuery(settled));
  }, [settled]);

  // Reads the values of the latest render without making them dependencies. The effect below lists
  // those whose change starts a search.
  const update = useEffectEvent((isForced: boolean) => {
    const corpus = { phrases, contentGroups, userLanguage, useVersion2, userLocale, targetLocale };
    void runs.update(settled, corpus, isForced);
  });
  useEffect(() => {
    if (isSettled) update(false);
  }, [settled, isSettled, userLocale, targetLocale, phrases, contentGroups, runs]);

  // Holds the packages of the first render, so that mounting doesn't count as a change.
  const searchedPackages = useRef(packages);
  const startAfresh = useEffectEvent(() => {
    runs.forget();
    setOwnText("");
    setPill(undefined);
    getStore().dispatch(setSearchQuery(undefined));
    // The host's text stays the same, so the search effect wouldn't run for it, though its results
    // were just dropped.
    if (isHosted) update(true);
  });
  useEffect(() => {
    if (packages === searchedPackages.current) return;
    searchedPackages.current = packages;
    startAfresh();
  }, [packages]);

  const [wasBlank, setWasBlank] = useState(isBlank);
  // Setting state while rendering makes React render again before the old pill is shown. The
  // condition is false in that second pass, which ends the repetition.
  if (wasBlank !== isBlank) {
    setWasBlank(isBlank);
    if (isBlank) setPill(undefined);
  }
  useEffect(() => {
    if (isBlank) runs.reset();
  }, [isBlank, runs]);
  // A late answer then belongs to a replaced controller and no longer reaches the state.
  useEffect(() => () => runs.cancel(), [runs]);

  // Computed again when the stored content changes, since phrases may have been added or removed.
  const results = useMemo(
    () => found && takeFound(found, phrases, contentGroups),
    [found, phrases, contentGroups],
  );

  return {
    searchTerm,
    isSearching: !isBlank,
    results,
    /** Whether the results belong to the current text. */
    isAnswered: query === searchTerm.trim(),
    isLoading,
    source,
    pill,
    togglePill: (chosen: ChosenPill) => setPill(pill === chosen ? undefined : chosen),
    setOwnText,
  };
}
