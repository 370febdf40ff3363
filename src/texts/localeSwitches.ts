import { createLatestOnly } from "#/state/latestOnly";
import {
  selectTargetLanguage,
  selectTargetLocale,
  selectUserLanguage,
  selectUserLocale,
  setActiveTargetLocale,
  setUserLocale,
  setUserSelectedUserLocale,
} from "#/state/settingsSection";
import { useAppSelector } from "#/state/storeAccess";
import { getStore } from "#/state/storeHandle";
import { setShowLoadingOverlay } from "#/state/uiSection";
import { ApiEndpoints } from "#/services/apiEndpoints";
import { setAppTexts } from "./appTextsSection";
import {
  fetchPublicPackageList,
  getResponseLocale,
  readFilledList,
  readList,
  requestContent,
} from "./contentAnswers";
import {
  getCachedContentGroups,
  setContentGroupPackageMembership,
  setContentGroups,
} from "./contentGroupsSection";
import {
  collectPackageMembershipById,
  getDefaultSelectedPublicPackageNames,
} from "./contentPackages";
import { readAppText, readContentGroup, readLanguage, readPhrase } from "./contentRecords";
import { getConfiguredCountryCode } from "./countryCode";
import { alertGeneral } from "./generalAlert";
import { setLanguages } from "./languagesSection";
import { fetchContentHighlights } from "./neighbourRequests";
import { selectEffectivePackageKeys, selectPublicPackages } from "./packagesInForce";
import { setTranslations } from "./translationsSection";

/** Told once for each switch whether the new language is in effect. */
export type SwitchCompleted = (isInEffect: boolean) => void;

const userSwitches = createLatestOnly();
const patientSwitches = createLatestOnly();
let switchesUnderWay = 0;

/** Two switches may overlap: the overlay stays until the last has ended. */
async function behindOverlay(
  work: () => Promise<boolean>,
  onCompleted?: SwitchCompleted,
): Promise<void> {
  const { dispatch } = getStore();
  switchesUnderWay += 1;
  dispatch(setShowLoadingOverlay(true));
  try {
    onCompleted?.(await work());
  } finally {
    switchesUnderWay -= 1;
    if (switchesUnderWay === 0) dispatch(setShowLoadingOverlay(false));
  }
}

async function reportFailure(): Promise<false> {
  await alertGeneral();
  return false;
}

/** Makes a culture the staff member's language, with all that it needs. */
export async function changeUserLanguage(
  newCulture: string,
  onCompleted?: SwitchCompleted,
): Promise<void> {
  const isLatest = userSwitches.begin();
  if (newCulture === selectUserLocale(getStore().getState())) {
    onCompleted?.(true);
    return;
  }
  await behindOverlay(() => fetchUserLanguage(newCulture, isLatest), onCompleted);
}

async function fetchUserLanguage(
  requestedCulture: string,
  isLatest: () => boolean,
): Promise<boolean> {
  const { dispatch, getState } = getStore();
  const before = getState();
  const previousCulture = selectUserLocale(before);
  const countryCode = getConfiguredCountryCode();
  let culture = requestedCulture;

  const takeEffect = () => {
    dispatch(setUserLocale({ newCulture: culture, previousCulture }));
    dispatch(setUserSelectedUserLocale(culture));
    return true;
  };

  try {
    const known = selectPublicPackages(before);
    const publicPackages = known.length > 0 ? known : await fetchPublicPackageList(previousCulture);
    const effectiveKeys = selectEffectivePackageKeys(before);
    const keys =
      effectiveKeys.length > 0
        ? effectiveKeys
        : getDefaultSelectedPublicPackageNames(publicPackages);
    const responses = await Promise.all([
      requestContent(ApiEndpoints.getAppTexts(culture)),
      requestContent(ApiEndpoints.getLanguages(culture)),
      requestContent(ApiEndpoints.getPhrases(culture)),
      requestContent(ApiEndpoints.getContentGroups(culture, keys, countryCode)),
    ]);
    if (!isLatest()) return false;
    if (responses.some(({ ok }) => !ok)) return await reportFailure();

    culture = getResponseLocale(responses[0], culture);
    const [appTexts, languages, translations, contentGroups] = await Promise.all([
      readFilledList(responses[0], readAppText),
      readFilledList(responses[1], readLanguage),
      readList(responses[2], readPhrase),
      readList(responses[3], readContentGroup),
    ]);
    if (!isLatest()) return false;
    dispatch(setAppTexts({ culture, appTexts }));
    dispatch(setLanguages({ culture, languages }));
    dispatch(fetchContentHighlights({ cultureCode: culture }));
    dispatch(setContentGroups({ contentGroups, culture, countryCode }));
    dispatch(
      setContentGroupPackageMembership({
        packageMembershipById: collectPackageMembershipById(contentGroups),
      }),
    );
    dispatch(setTranslations({ culture, translations }));
    return takeEffect();
  } catch {
    if (!isLatest()) return false;
    const { appTexts, languages, translations, contentGroupsState } = before.entities;
    const isSaved =
      appTexts[culture] &&
      languages[culture] &&
      translations[culture] &&
      getCachedContentGroups(contentGroupsState.contentGroups, culture, countryCode);
    return isSaved ? takeEffect() : reportFailure();
  }
}

/** Makes a culture the patient's language. Its phrases are fetched afresh each time. */
export async function changeTargetLanguage(
  culture: string,
  onCompleted?: SwitchCompleted,
): Promise<void> {
  const isLatest = patientSwitches.begin();
  await behindOverlay(() => fetchPatientLanguage(culture, isLatest), onCompleted);
}

async function fetchPatientLanguage(culture: string, isLatest: () => boolean): Promise<boolean> {
  const { dispatch, getState } = getStore();
  const isSaved = getState().entities.translations[culture] !== undefined;
  try {
    const [phraseResponse, textResponse] = await Promise.all([
      requestContent(ApiEndpoints.getPhrases(culture)),
      requestContent(ApiEndpoints.getAppTexts(culture)),
    ]);
    const [translations, appTexts] = await Promise.all([
      readList(phraseResponse, readPhrase),
      textResponse.ok ? readList(textResponse, readAppText) : undefined,
    ]);
    if (!isLatest()) return false;
    // One turn for everything, so that the new phrases are drawn at once.
    dispatch(setTranslations({ culture, translations }));
    if (appTexts)
      dispatch(setAppTexts({ culture: getResponseLocale(textResponse, culture), appTexts }));
  } catch {
    if (!isLatest()) return false;
    if (!isSaved) return reportFailure();
  }
  dispatch(setActiveTargetLocale(culture));
  return true;
}

export function useUserLocale() {
  return {
    userLocale: useAppSelector(selectUserLocale),
    userLanguage: useAppSelector(selectUserLanguage),
    changeUserLanguage,
  };
}

export function useTargetLocale() {
  return {
    targetLocale: useAppSelector(selectTargetLocale),
    targetLanguage: useAppSelector(selectTargetLanguage),
    changeTargetLanguage,
  };
}
