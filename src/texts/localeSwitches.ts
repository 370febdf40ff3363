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
import type { Answer } from "#/services/askBackend";
import { watchSession } from "#/services/authTokenHandler";
import type { AppText, ContentGroup, Language, PhraseTranslation } from "#/services/records";
import { fetchAppTexts } from "./appTextsSection";
import {
  askForAppTexts,
  askForContentGroups,
  askForLanguages,
  askForPhrases,
  type InCulture,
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

/** Told once for each switch whether the new language is in effect. */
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

/** The backend has answered, and the answer was no. What is saved stands in only where none came. */
const isRefused = (answer: Answer<unknown>): boolean => !answer.ok && (answer.status ?? 200) >= 300;

/** Makes a culture the staff member's language: at once where all that it needs is saved, newer data comes behind it. */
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

interface UserContent {
  texts: InCulture<AppText>;
  languages: InCulture<Language>;
  phrases: InCulture<PhraseTranslation>;
  groups: InCulture<ContentGroup>;
  packages: string[];
}

/** Everything in the language, or nothing. */
async function askForUserContent(
  asked: string,
): Promise<{ content?: UserContent; isRefused: boolean }> {
  const packages = selectPackageKeysToAskFor(getStore().getState());
  const answers = await Promise.all([
    askForAppTexts(asked),
    askForLanguages(asked),
    askForPhrases(asked),
    askForContentGroups(asked, packages, getConfiguredCountryCode()),
  ]);
  const [texts, languages, phrases, groups] = answers;
  if (!texts.ok || !languages.ok || !phrases.ok || !groups.ok)
    return { isRefused: answers.some(isRefused) };
  // Without texts and languages the user couldn't switch back.
  if (texts.value.list.length === 0 || languages.value.list.length === 0)
    return { isRefused: true };
  const content = {
    texts: texts.value,
    languages: languages.value,
    phrases: phrases.value,
    groups: groups.value,
    packages,
  };
  return { content, isRefused: false };
}

/** Gives the culture whose texts they are. */
function storeUserContent({ texts, languages, phrases, groups, packages }: UserContent): string {
  const { culture } = texts;
  storeAppTexts(texts);
  storeLanguages({ ...languages, culture });
  storeContentGroups({ ...groups, culture }, packages);
  storePhrases({ ...phrases, culture });
  return culture;
}

async function fetchUserLanguage(asked: string, isLatest: () => boolean): Promise<boolean> {
  const { content, isRefused: hasRefusal } = await askForUserContent(asked);
  if (!isLatest()) return false;
  if (content) return takeUserLanguage(storeUserContent(content));
  if (hasRefusal) return reportFailure();
  const state = getStore().getState();
  const { appTexts, languages, translations } = state.entities;
  const isSaved =
    appTexts[asked] &&
    languages[asked] &&
    translations[asked] &&
    getStoredContentGroups(state, asked);
  return isSaved ? takeUserLanguage(asked) : reportFailure();
}

/** Makes a culture the patient's language, likewise. */
export async function changeTargetLanguage(
  culture: string,
  onCompleted?: SwitchCompleted,
): Promise<void> {
  const isLatest = patientSwitches.begin();
  const { dispatch, getState } = getStore();
  if (getState().entities.translations[culture] === undefined) {
    const isSameSession = watchSession();
    const isWanted = () => isLatest() && isSameSession();
    await behindOverlay(() => fetchPatientLanguage(culture, isWanted), onCompleted);
    return;
  }
  expectNewPhrases(getState(), culture);
  dispatch(setActiveTargetLocale(culture));
  onCompleted?.(true);
  dispatch(fetchTranslations({ locale: culture }));
  dispatch(fetchAppTexts({ culture, shouldSetUserLocale: false, showErrorOnFailure: false }));
}

async function fetchPatientLanguage(culture: string, isLatest: () => boolean): Promise<boolean> {
  const [phrases, texts] = await Promise.all([askForPhrases(culture), askForAppTexts(culture)]);
  if (!isLatest()) return false;
  if (!phrases.ok) return reportFailure();
  // One turn for everything, so that the new phrases are drawn at once.
  storePhrases({ ...phrases.value, culture });
  if (texts.ok) storeAppTexts(texts.value, culture);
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
