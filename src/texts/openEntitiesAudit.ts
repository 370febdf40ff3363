import type { OpenEntityLastFetchedAt } from "#/state/settingsState";
import { DEFAULT_LOCALE } from "./appText";
import type { AppTextsState } from "./appTextsSection";
import type { LanguagesState } from "./languagesSection";

const FRESH_FOR_MS = 12 * 60 * 60 * 1000;

interface OpenEntityCultureAudit {
  hasAppTexts: boolean;
  hasLanguages: boolean;
  isReady: boolean;
  shouldFetchAppTexts: boolean;
  shouldFetchLanguages: boolean;
}

interface OpenEntitiesAudit {
  activeCultureAudit: OpenEntityCultureAudit;
  defaultCultureAudit: OpenEntityCultureAudit;
  /** The app can't be shown in the user's language yet. */
  isBlocking: boolean;
}

const isFresh = (fetchedAt: string | undefined, now: number): boolean =>
  fetchedAt !== undefined && now - Date.parse(fetchedAt) < FRESH_FOR_MS;

interface OpenEntities {
  appTexts: AppTextsState;
  languages: LanguagesState;
  fetchedAt: OpenEntityLastFetchedAt;
}

/** Tells which texts and language lists are missing or outdated. */
export function getOpenEntitiesAudit(
  culture: string,
  { appTexts, languages, fetchedAt }: OpenEntities,
  now = Date.now(),
): OpenEntitiesAudit {
  const getOpenEntityCultureAudit = (audited: string): OpenEntityCultureAudit => {
    const hasAppTexts = appTexts[audited] !== undefined;
    const hasLanguages = languages[audited] !== undefined;
    // With an empty list the first start continues, but the list is fetched again.
    const isFilled = (data: object | undefined) => !!data && Object.keys(data).length > 0;
    return {
      hasAppTexts,
      hasLanguages,
      isReady: hasAppTexts && hasLanguages,
      shouldFetchAppTexts:
        !isFilled(appTexts[audited]) || !isFresh(fetchedAt.appTextsByCulture?.[audited], now),
      shouldFetchLanguages:
        !isFilled(languages[audited]) || !isFresh(fetchedAt.languagesByCulture?.[audited], now),
    };
  };
  const activeCultureAudit = getOpenEntityCultureAudit(culture);
  return {
    activeCultureAudit,
    defaultCultureAudit:
      culture === DEFAULT_LOCALE ? activeCultureAudit : getOpenEntityCultureAudit(DEFAULT_LOCALE),
    isBlocking: !activeCultureAudit.isReady,
  };
}
