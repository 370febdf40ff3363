import { type ReactNode, useEffect, useRef } from "react";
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
import { selectEffectivePackageKeys } from "./packagesInForce";
import { areContentGroupsNew, arePhrasesNew } from "./storeContent";
import { fetchTranslations } from "./translationsSection";

/** What was last asked for. */
interface Asked {
  all?: string;
  groups?: string;
  packages?: string;
  phrases: Set<string>;
}

/** Loads the content of a signed-in user, each part once for the packages and languages that decide about it. */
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
    const isReady =
      isSignedIn && arePackagesResolved && arePhrasesRead && (appFinishedLoading || !hasEnteredApp);
    if (!isReady) return undefined;
    const run = () => {
      if (!asked.current) asked.current = { phrases: new Set() };
      askForContent(asked.current, { culture, targetLocale, packageKeys });
    };
    if (hasEnteredApp && !isWebBuild) return runAfterStartupCompletionInteractions(run);
    run();
    return undefined;
  }, [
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
  for (const locale of new Set([culture, targetLocale])) {
    if (!locale || asked.phrases.has(locale)) continue;
    asked.phrases.add(locale);
    if (!arePhrasesNew(getState(), locale)) dispatch(fetchTranslations({ locale, retryCount }));
  }
  if (groups !== asked.groups) dispatch(fetchContentHighlights({ cultureCode: culture }));
  dispatch(startSyncingOfflineLanguages());
  Object.assign(asked, { all, groups, packages });
}
