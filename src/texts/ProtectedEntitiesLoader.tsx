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

/** The latest requests, so that none is repeated without a change. */
interface Asked {
  all?: string;
  groups?: string;
  packages?: string;
  phrases: Set<string>;
}

/** After this time content is fetched for the packages that are known, and again if others become known later. */
const LONGEST_PACKAGES_WAIT_MS = 4000;

/** Whether the user's packages are still being fetched. */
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

/** Loads the content of a signed-in user, and each part again when its packages or languages change. */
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
    // The saved phrases are read first, since a failure is only shown without them.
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

/** Phrases are always fetched for all packages. */
function askForPhrases(asked: Asked, locales: (string | undefined)[]): void {
  const { dispatch, getState } = getStore();
  for (const locale of locales) {
    if (!locale || asked.phrases.has(locale)) continue;
    asked.phrases.add(locale);
    if (!arePhrasesNew(getState(), locale)) dispatch(fetchTranslations({ locale, retryCount }));
  }
}

/** Skips content that is already being fetched, or that a change of language has just fetched. */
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
