import { clock, orNothingAfter } from "#/platform/scheduling/clock";
import { coverScreen } from "#/state/coverScreen";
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
import { watchSession } from "#/services/authTokenHandler";
import { fetchAppTexts } from "./appTextsSection";
import {
  askForAppTexts,
  askForContentGroups,
  askForLanguages,
  askForPhrases,
} from "./contentRequests";
import { getConfiguredCountryCode } from "./countryCode";
import { alertGeneral } from "./generalAlert";
import { selectPackageKeysToAskFor } from "./packagesInForce";
import {
  expectNewPhrases,
  getStoredContentGroups,
  storeAppTexts,
  storeContentGroups,
  storeLanguages,
  storePhrases,
} from "./storeContent";
import { fetchTranslations } from "./translationsSection";

/** Called once for each switch. */
type SwitchCompleted = (isInEffect: boolean) => void;

const userSwitches = createLatestOnly();
const patientSwitches = createLatestOnly();

/** Runs a switch behind the loading overlay. Closing the overlay cancels it. */
async function behindOverlay(
  work: () => Promise<boolean>,
  onCompleted?: SwitchCompleted,
): Promise<void> {
  const store = getStore();
  const uncover = coverScreen();
  let stopWatching = () => {};
  const givenUp = new Promise<false>((resolve) => {
    stopWatching = store.subscribe(() => {
      if (store.getState().ui.showLoadingOverlay) return;
      stopWatching();
      userSwitches.cancel();
      patientSwitches.cancel();
      resolve(false);
    });
  });
  try {
    onCompleted?.(await Promise.race([work(), givenUp]));
  } finally {
    stopWatching();
    uncover();
  }
}

async function reportFailure(): Promise<false> {
  await alertGeneral();
  return false;
}

/** Changes the app's language: at once if its texts and phrases are saved, which are then renewed behind it. */
export async function changeUserLanguage(
  newCulture: string,
  onCompleted?: SwitchCompleted,
): Promise<void> {
  const isLatest = userSwitches.begin();
  const { dispatch, getState } = getStore();
  if (newCulture === selectUserLocale(getState())) {
    onCompleted?.(true);
    return;
  }
  if (!isUserLanguageSaved(newCulture)) {
    const isSameSession = watchSession();
    const isWanted = () => isLatest() && isSameSession();
    await behindOverlay(() => fetchUserLanguage(newCulture, isWanted), onCompleted);
    return;
  }
  expectNewPhrases(getState(), newCulture);
  takeUserLanguage(newCulture);
  onCompleted?.(true);
  dispatch(fetchTranslations({ locale: newCulture }));
}

function isUserLanguageSaved(culture: string): boolean {
  const state = getStore().getState();
  const { appTexts, languages, translations } = state.entities;
  return (
    Object.keys(appTexts[culture] ?? {}).length > 0 &&
    !!languages[culture]?.length &&
    !!translations[culture] &&
    !!getStoredContentGroups(state, culture)
  );
}

function takeUserLanguage(culture: string): true {
  const { dispatch, getState } = getStore();
  dispatch(setUserLocale({ newCulture: culture, previousCulture: selectUserLocale(getState()) }));
  dispatch(setUserSelectedUserLocale(culture));
  return true;
}

async function fetchUserLanguage(asked: string, isLatest: () => boolean): Promise<boolean> {
  const packages = selectPackageKeysToAskFor(getStore().getState());
  const [texts, languages, phrases, groups] = await Promise.all([
    askForAppTexts(asked),
    askForLanguages(asked),
    askForPhrases(asked),
    askForContentGroups(asked, packages, getConfiguredCountryCode()),
  ]);
  if (!isLatest()) return false;
  if (!texts.ok || !languages.ok || !phrases.ok || !groups.ok) return reportFailure();
  // Without texts and languages the user couldn't switch back.
  if (texts.value.list.length === 0 || languages.value.list.length === 0) return reportFailure();
  const { culture } = texts.value;
  storeAppTexts(texts.value);
  storeLanguages({ ...languages.value, culture });
  storeContentGroups({ ...groups.value, culture }, packages);
  storePhrases({ ...phrases.value, culture });
  return takeUserLanguage(culture);
}

/** Makes a culture the patient's language in the same way. */
export async function changeTargetLanguage(
  culture: string,
  onCompleted?: SwitchCompleted,
): Promise<void> {
  const isLatest = patientSwitches.begin();
  const { dispatch, getState } = getStore();
  if (getState().entities.translations[culture] === undefined) {
    const isSameSession = watchSession();
    const isWanted = () => isLatest() && isSameSession();
    const fetching = fetchPatientLanguage(culture, isSameSession);
    await behindOverlay(() => takePatientLanguage(culture, fetching, isWanted), onCompleted);
    return;
  }
  expectNewPhrases(getState(), culture);
  dispatch(setActiveTargetLocale(culture));
  onCompleted?.(true);
  dispatch(fetchTranslations({ locale: culture }));
  dispatch(fetchAppTexts({ culture, shouldSetUserLocale: false, showErrorOnFailure: false }));
}

/** Tells whether the phrases are stored. */
async function fetchPatientLanguage(
  culture: string,
  isSameSession: () => boolean,
): Promise<boolean> {
  const [phrases, texts] = await Promise.all([askForPhrases(culture), askForAppTexts(culture)]);
  if (!phrases.ok || !isSameSession()) return false;
  storePhrases({ ...phrases.value, culture });
  if (texts.ok) storeAppTexts(texts.value, culture);
  return true;
}

/** A patient waits, too. What takes longer is stored when it comes, so that the next try succeeds at once. */
const LONGEST_WAIT_MS = 10_000;

async function takePatientLanguage(
  culture: string,
  fetching: Promise<boolean>,
  isWanted: () => boolean,
): Promise<boolean> {
  const isStored = await orNothingAfter(clock, LONGEST_WAIT_MS, fetching);
  if (!isWanted()) return false;
  if (!isStored) return reportFailure();
  getStore().dispatch(setActiveTargetLocale(culture));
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
