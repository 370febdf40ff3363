import { type ReactNode, useEffect, useMemo, useRef } from "react";
import {
  selectHasEnteredApp,
  selectOpenEntityLastFetchedAt,
  selectTargetLocale,
  selectUserLocale,
} from "#/state/settingsSection";
import { useIsStartupLimitOver } from "#/state/startupLimit";
import { useAppDispatch, useAppSelector } from "#/state/storeAccess";
import { selectActiveCulture } from "./activeCulture";
import { DEFAULT_LOCALE } from "./appText";
import { fetchAppTexts, selectAppTexts } from "./appTextsSection";
import { CONTENT_FETCH_RETRIES } from "./entityLoaderSaga";
import { fetchLanguages, selectLanguages } from "./languagesSection";
import { getOpenEntitiesAudit } from "./openEntitiesAudit";

/** Start-up gate: at the first start, waits for the texts and the language list in the user's language. Keeps both current. */
export function OpenEntitiesLoader({ children }: { children: ReactNode }): ReactNode {
  const dispatch = useAppDispatch();
  const culture = useAppSelector(selectActiveCulture);
  const appTexts = useAppSelector(selectAppTexts);
  const languages = useAppSelector(selectLanguages);
  const fetchedAt = useAppSelector(selectOpenEntityLastFetchedAt);
  const hasEnteredApp = useAppSelector(selectHasEnteredApp);
  const isStartupLimitOver = useIsStartupLimitOver();
  const { activeCultureAudit, defaultCultureAudit, isBlocking } = useMemo(
    () => getOpenEntitiesAudit(culture, { appTexts, languages, fetchedAt }),
    [culture, appTexts, languages, fetchedAt],
  );

  // Running requests. The saga repeats them after a failure, so they aren't sent again here.
  const requested = useRef(new Set<string>());
  const { shouldFetchAppTexts, shouldFetchLanguages } = activeCultureAudit;
  const shouldFetchDefaultAppTexts =
    culture !== DEFAULT_LOCALE && defaultCultureAudit.shouldFetchAppTexts;
  const shouldFetchDefaultLanguages =
    culture !== DEFAULT_LOCALE && defaultCultureAudit.shouldFetchLanguages;
  useEffect(() => {
    const request = (isDue: boolean, name: string, send: () => void) => {
      if (!isDue) requested.current.delete(name);
      else if (!requested.current.has(name)) {
        requested.current.add(name);
        send();
      }
    };
    const fetchBoth = (
      audited: string,
      isActive: boolean,
      textsDue: boolean,
      languagesDue: boolean,
    ) => {
      const kind = isActive ? "active" : "default";
      request(textsDue, `${kind} texts ${audited}`, () =>
        dispatch(
          fetchAppTexts({
            culture: audited,
            shouldSetUserLocale: isActive,
            retryCount: CONTENT_FETCH_RETRIES,
          }),
        ),
      );
      request(languagesDue, `${kind} languages ${audited}`, () =>
        dispatch(
          fetchLanguages({
            culture: audited,
            retryCount: CONTENT_FETCH_RETRIES,
            shouldSetTargetLanguage: isActive,
          }),
        ),
      );
    };
    fetchBoth(DEFAULT_LOCALE, false, shouldFetchDefaultAppTexts, shouldFetchDefaultLanguages);
    fetchBoth(culture, true, shouldFetchAppTexts, shouldFetchLanguages);
  }, [
    dispatch,
    culture,
    shouldFetchAppTexts,
    shouldFetchLanguages,
    shouldFetchDefaultAppTexts,
    shouldFetchDefaultLanguages,
  ]);

  usePatientLanguageTexts();

  // After the time limit the app opens with its built-in texts.
  return isBlocking && !hasEnteredApp && !isStartupLimitOver ? null : children;
}

/** Loads the texts of the patient's language, for views that are meant for patients. */
function usePatientLanguageTexts(): void {
  const dispatch = useAppDispatch();
  const targetLocale = useAppSelector(selectTargetLocale);
  const isMissing = useAppSelector(
    (state) =>
      !!targetLocale &&
      targetLocale !== selectUserLocale(state) &&
      !selectAppTexts(state)[targetLocale],
  );
  useEffect(() => {
    if (!targetLocale || !isMissing) return;
    dispatch(
      fetchAppTexts({
        culture: targetLocale,
        shouldSetUserLocale: false,
        retryCount: CONTENT_FETCH_RETRIES,
        showErrorOnFailure: false,
      }),
    );
  }, [dispatch, targetLocale, isMissing]);
}
