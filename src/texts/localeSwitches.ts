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
import type { Answer } from "#/services/askBackend";
import { getEffectivePackageNames } from "./contentLoads";
import {
  askForAppTexts,
  askForContentGroups,
  askForLanguages,
  askForPhrases,
} from "./contentRequests";
import { getConfiguredCountryCode } from "./countryCode";
import { alertGeneral } from "./generalAlert";
import {
  getStoredContentGroups,
  storeAppTexts,
  storeContentGroups,
  storeLanguages,
  storePhrases,
} from "./storeContent";

/** Told once for each switch whether the new language is in effect. */
type SwitchCompleted = (isInEffect: boolean) => void;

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

/** The backend has answered, and the answer was no. What is saved stands in only where none came. */
const isRefused = (answer: Answer<unknown>): boolean => !answer.ok && (answer.status ?? 200) >= 300;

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

async function fetchUserLanguage(asked: string, isLatest: () => boolean): Promise<boolean> {
  const { dispatch, getState } = getStore();
  const previousCulture = selectUserLocale(getState());
  const takeEffect = (culture: string) => {
    dispatch(setUserLocale({ newCulture: culture, previousCulture }));
    dispatch(setUserSelectedUserLocale(culture));
    return true;
  };

  const packages = await getEffectivePackageNames();
  if (packages.ok) {
    const answers = await Promise.all([
      askForAppTexts(asked),
      askForLanguages(asked),
      askForPhrases(asked),
      askForContentGroups(asked, packages.value, getConfiguredCountryCode()),
    ]);
    if (!isLatest()) return false;
    const [texts, languages, phrases, groups] = answers;
    if (texts.ok && languages.ok && phrases.ok && groups.ok) {
      // Without texts and languages nobody would find the way back.
      if (texts.value.list.length === 0 || languages.value.list.length === 0)
        return reportFailure();
      const { culture } = texts.value;
      storeAppTexts(texts.value);
      storeLanguages({ ...languages.value, culture });
      storeContentGroups({ ...groups.value, culture }, packages.value);
      storePhrases({ ...phrases.value, culture });
      return takeEffect(culture);
    }
    if (answers.some(isRefused)) return reportFailure();
  }
  if (!isLatest()) return false;
  const state = getState();
  const { appTexts, languages, translations } = state.entities;
  const isSaved =
    appTexts[asked] &&
    languages[asked] &&
    translations[asked] &&
    getStoredContentGroups(state, asked);
  return isSaved ? takeEffect(asked) : reportFailure();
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
  const [phrases, texts] = await Promise.all([askForPhrases(culture), askForAppTexts(culture)]);
  if (!isLatest()) return false;
  if (!phrases.ok && !isSaved) return reportFailure();
  // One turn for everything, so that the new phrases are drawn at once.
  if (phrases.ok) storePhrases({ ...phrases.value, culture });
  if (texts.ok) storeAppTexts(texts.value, culture);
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
