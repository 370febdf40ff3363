import { type ReactNode, useEffect, useRef, useState } from "react";
import { useAreSavedPhrasesRead } from "#/state/savedPhrases";
import { selectHasEnteredApp, selectTargetLocale } from "#/state/settingsSection";
import { runAfterStartupCompletionInteractions } from "#/state/startupCompletion";
import { useAppDispatch, useAppSelector } from "#/state/storeAccess";
import { getStore } from "#/state/storeHandle";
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
import {
  selectArePackagesUnknown,
  selectHasResolvedSelectedPackageKeysFromAccount,
  selectPackageKeysToAskFor,
} from "./packagesInForce";
import { areContentGroupsNew, arePhrasesNew } from "./storeContent";
import { fetchTranslations } from "./translationsSection";

/** What was last asked for. */
interface Asked {
  all?: string;
  groups?: string;
  packages?: string;
  phrases: Set<string>;
}

/** Content comes for the packages that are known by then, and once more should others turn out to be in force. */
const LONGEST_PACKAGES_WAIT_MS = 4000;

/** Whether it is about to be told which packages are in force. */
function useArePackagesAwaited(isSignedIn: boolean): boolean {
  const areAwaited = useAppSelector(
    (state) =>
      !selectHasResolvedSelectedPackageKeysFromAccount(state) || selectArePackagesUnknown(state),
  );
  const [isWaitOver, setIsWaitOver] = useState(false);
  useEffect(() => {
    if (!isSignedIn) return;
    const wait = setTimeout(() => setIsWaitOver(true), LONGEST_PACKAGES_WAIT_MS);
    return () => {
      clearTimeout(wait);
      setIsWaitOver(false);
    };
  }, [isSignedIn]);
  return areAwaited && !isWaitOver;
}

/** Loads the content of a signed-in user, each part once for the packages and languages that decide about it. */
export function ProtectedEntitiesLoader({ children }: { children: ReactNode }): ReactNode {
  const dispatch = useAppDispatch();
  const isSignedIn = useAppSelector((state) => state.auth.isSignedIn);
  const culture = useAppSelector(selectActiveCulture);
  const targetLocale = useAppSelector(selectTargetLocale);
  const packageKeys = useAppSelector(selectPackageKeysToAskFor);
  const arePackagesAwaited = useArePackagesAwaited(isSignedIn);
  const hasEnteredApp = useAppSelector(selectHasEnteredApp);
  const appFinishedLoading = useAppSelector((state) => state.ui.appFinishedLoading);
  const arePhrasesRead = useAreSavedPhrasesRead();
  const asked = useRef<Asked>(undefined);

  useEffect(() => {
    if (isSignedIn) dispatch(fetchPublicPackages());
  }, [dispatch, isSignedIn, culture]);

  useEffect(() => {
    if (isSignedIn) dispatch(fetchSelectedPackageKeys());
  }, [dispatch, isSignedIn]);

  useEffect(() => {
    if (!isSignedIn) asked.current = undefined;
    // What is stored decides whether a failure matters.
    const isReady = isSignedIn && arePhrasesRead && (appFinishedLoading || !hasEnteredApp);
    if (!isReady) return undefined;
    const run = () => {
      if (!asked.current) asked.current = { phrases: new Set() };
      askForPhrases(asked.current, [culture, targetLocale]);
      if (!arePackagesAwaited) askForContent(asked.current, { culture, targetLocale, packageKeys });
    };
    if (hasEnteredApp && !isWebBuild) return runAfterStartupCompletionInteractions(run);
    run();
    return undefined;
  }, [
    isSignedIn,
    packageKeys,
    arePackagesAwaited,
    hasEnteredApp,
    appFinishedLoading,
    arePhrasesRead,
    culture,
    targetLocale,
  ]);

  return children;
}

/** Phrases come whole, whatever packages are in force. */
function askForPhrases(asked: Asked, locales: (string | undefined)[]): void {
  const { dispatch, getState } = getStore();
  for (const locale of locales) {
    if (!locale || asked.phrases.has(locale)) continue;
    asked.phrases.add(locale);
    if (!arePhrasesNew(getState(), locale)) dispatch(fetchTranslations({ locale, retryCount }));
  }
}

/** Asks for nothing that is on its way already, nor for what a change of language has just brought. */
function askForContent(
  asked: Asked,
  now: { culture: string; targetLocale?: string; packageKeys: string[] },
): void {
  const { dispatch, getState } = getStore();
  const { culture, targetLocale, packageKeys } = now;
  const packages = JSON.stringify(packageKeys);
  const groups = JSON.stringify([culture, packages]);
  const all = JSON.stringify([groups, targetLocale]);
  if (all === asked.all) return;

  if (groups !== asked.groups && !areContentGroupsNew(getState(), culture, packageKeys))
    dispatch(fetchContentGroups({ locale: culture, retryCount }));
  if (packages !== asked.packages)
    for (const entryPointKey of contentEntryPointsToPreload)
      dispatch(fetchContentEntryPoint({ entryPointKey, retryCount }));
  if (groups !== asked.groups) dispatch(fetchContentHighlights({ cultureCode: culture }));
  dispatch(startSyncingOfflineLanguages());
  Object.assign(asked, { all, groups, packages });
}
