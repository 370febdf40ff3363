import { type ReactNode, useEffect, useRef } from "react";
import { useAreSavedPhrasesRead } from "#/state/savedPhrases";
import { selectHasEnteredApp, selectTargetLocale } from "#/state/settingsSection";
import { runAfterStartupCompletionInteractions } from "#/state/startupCompletion";
import { useAppDispatch, useAppSelector } from "#/state/storeAccess";
import { isWebBuild } from "#/platform/target";
import { selectActiveCulture } from "./activeCulture";
import { contentEntryPointsToPreload, fetchContentEntryPoint } from "./contentEntryPointsSection";
import { fetchContentGroups } from "./contentGroupsSection";
import { CONTENT_FETCH_RETRIES as retryCount } from "./entityLoaderSaga";
import {
  fetchContentHighlights,
  fetchPublicPackages,
  fetchSelectedPackageKeys,
  startSyncingOfflineLanguages,
} from "./neighbourRequests";
import { selectEffectivePackageKeys } from "./packagesInForce";
import { fetchTranslations } from "./translationsSection";

/** Loads the content of a signed-in user, once for each combination of packages and languages. */
export function ProtectedEntitiesLoader({ children }: { children: ReactNode }): ReactNode {
  const dispatch = useAppDispatch();
  const isSignedIn = useAppSelector((state) => state.auth.isSignedIn);
  const culture = useAppSelector(selectActiveCulture);
  const targetLocale = useAppSelector(selectTargetLocale);
  const packageKeys = useAppSelector(selectEffectivePackageKeys);
  const arePackagesResolved = useAppSelector(
    (state) => state.account.hasResolvedSelectedPackageKeysFromAccount ?? false,
  );
  const hasEnteredApp = useAppSelector(selectHasEnteredApp);
  const appFinishedLoading = useAppSelector((state) => state.ui.appFinishedLoading);
  const arePhrasesRead = useAreSavedPhrasesRead();
  const lastCombination = useRef<string>(undefined);
  const lastLanguages = useRef<string>(undefined);

  useEffect(() => {
    if (isSignedIn) dispatch(fetchPublicPackages());
  }, [dispatch, isSignedIn, culture]);

  useEffect(() => {
    if (isSignedIn) dispatch(fetchSelectedPackageKeys());
  }, [dispatch, isSignedIn]);

  useEffect(() => {
    if (!isSignedIn) {
      lastCombination.current = undefined;
      lastLanguages.current = undefined;
      return undefined;
    }
    const languages = JSON.stringify([culture, targetLocale]);
    const combination = JSON.stringify([packageKeys, languages]);
    if (combination === lastCombination.current || !arePackagesResolved) return undefined;
    // What is stored decides whether a failure matters.
    if (!arePhrasesRead || (hasEnteredApp && !appFinishedLoading)) return undefined;

    const run = () => {
      // Phrase lists are whole whatever packages are in force: only another language needs them again.
      const needsPhrases = languages !== lastLanguages.current;
      lastCombination.current = combination;
      lastLanguages.current = languages;
      dispatch(fetchContentGroups({ locale: culture, retryCount }));
      for (const entryPointKey of contentEntryPointsToPreload) {
        dispatch(fetchContentEntryPoint({ entryPointKey, retryCount }));
      }
      if (needsPhrases) {
        for (const locale of new Set([culture, targetLocale])) {
          if (locale) dispatch(fetchTranslations({ locale, retryCount }));
        }
      }
      dispatch(fetchContentHighlights({ cultureCode: culture }));
      dispatch(startSyncingOfflineLanguages());
    };
    if (hasEnteredApp && !isWebBuild) return runAfterStartupCompletionInteractions(run);
    run();
    return undefined;
  }, [
    dispatch,
    isSignedIn,
    packageKeys,
    arePackagesResolved,
    hasEnteredApp,
    appFinishedLoading,
    arePhrasesRead,
    culture,
    targetLocale,
  ]);

  return children;
}
