import { asGuess } from "#/state/guesses";
import {
  selectTargetLocale,
  selectUserLocale,
  selectUserSelectedUserLocale,
  setActiveTargetLiveTranslateDialect,
  setActiveTargetLocale,
  setFunctionalOnboardingCompleted,
  setTargetGender,
  setUserLocale,
} from "#/state/settingsSection";
import { getStore } from "#/state/storeHandle";
import { readRecord } from "#/services/answerReaders";
import { ApiEndpoints } from "#/services/apiEndpoints";
import { askBackend, type Failure } from "#/services/askBackend";
import type { Language } from "#/services/records";
import {
  fetchAndActivateRemoteConfig,
  getRemoteConfigValue,
  INITIAL_ONBOARDING_TARGET_LANGUAGE_REMOTE_CONFIG_KEY,
} from "#/services/remoteConfig";
import type { fetchAppTexts } from "./appTextsSection";
import {
  clearContentEntryPoint,
  type fetchContentEntryPoint,
  setContentEntryPoint,
} from "./contentEntryPointsSection";
import type { fetchContentGroups } from "./contentGroupsSection";
import {
  askForAppTexts,
  askForContentGroups,
  askForEntryPoint,
  askForLanguages,
  askForPhrases,
  type InCulture,
} from "./contentRequests";
import { tellPhrasesFetched } from "./awaitedPhrases";
import { getConfiguredCountryCode } from "./countryCode";
import {
  getInitialOnboardingTargetDialect,
  getInitialOnboardingTargetGender,
  selectInitialOnboardingTargetLanguage,
} from "./initialPatientLanguage";
import { type LabelImages, setLabelImages } from "./labelImagesSection";
import type { fetchLanguages } from "./languagesSection";
import { selectPackageKeysToAskFor } from "./packagesInForce";
import { storeAppTexts, storeContentGroups, storeLanguages, storePhrases } from "./storeContent";
import type { fetchTranslations } from "./translationsSection";

type Payload<Creator extends (payload: never) => { payload: unknown }> =
  ReturnType<Creator>["payload"];

/** Fetches and stores data. Gives the failure if there was one. */
export type Load<P> = (
  payload: P,
  /** Called before data is stored. Gives false if newer data has arrived, or if the user has signed out. */
  isWanted: () => boolean,
) => Promise<Failure | undefined>;

export const loadAppTexts: Load<Payload<typeof fetchAppTexts>> = async (
  { culture, shouldSetUserLocale },
  isWanted,
) => {
  const answer = await askForAppTexts(culture);
  if (!answer.ok) return answer;
  if (!isWanted()) return undefined;
  storeAppTexts(answer.value, shouldSetUserLocale ? undefined : culture);
  if (!shouldSetUserLocale) return undefined;
  const { dispatch, getState } = getStore();
  const found = answer.value.culture;
  // Doesn't set the same locale again, since that also resets the staff's language for live translation.
  if (found === selectUserLocale(getState())) return undefined;
  const chosen = selectUserSelectedUserLocale(getState());
  if (!chosen || chosen === culture)
    dispatch(asGuess("userLocale", setUserLocale({ newCulture: found })));
  return undefined;
};

/** How long the first patient language waits for the remote setting that determines it. */
const LONGEST_SETTINGS_WAIT_MS = 2500;

const settingsOrTimeout = () =>
  Promise.race([
    fetchAndActivateRemoteConfig().catch(() => {}),
    new Promise<void>((resolve) => setTimeout(resolve, LONGEST_SETTINGS_WAIT_MS)),
  ]);

export const loadLanguages: Load<Payload<typeof fetchLanguages>> = async (
  { culture, shouldSetTargetLanguage },
  isWanted,
) => {
  const { dispatch, getState } = getStore();
  const isFirstChoice = () => shouldSetTargetLanguage && !selectTargetLocale(getState());
  const settings = isFirstChoice() ? settingsOrTimeout() : undefined;
  const answer = await askForLanguages(culture);
  if (!answer.ok) return answer;
  await settings;
  if (!isWanted()) return undefined;
  storeLanguages(answer.value);
  if (isFirstChoice()) chooseFirstPatientLanguage(answer.value);
  if (shouldSetTargetLanguage) dispatch(setFunctionalOnboardingCompleted(true));
  return undefined;
};

function chooseFirstPatientLanguage({ list, culture }: InCulture<Language>): void {
  const { dispatch, getState } = getStore();
  const mayUseAll = getState().liveTranslate.isAllowedToUseLiveTranslate;
  const remoteValue = getRemoteConfigValue(INITIAL_ONBOARDING_TARGET_LANGUAGE_REMOTE_CONFIG_KEY);
  const language = selectInitialOnboardingTargetLanguage({
    languages: mayUseAll ? list : list.filter(({ capabilities }) => capabilities.verifiedPhrases),
    userLocale: culture,
    remoteConfigLanguageCode: remoteValue.asString(),
    remoteConfigSource: remoteValue.getSource(),
  });
  if (!language) return;
  dispatch(
    asGuess(
      "activeTargetLocale",
      setActiveTargetLiveTranslateDialect(getInitialOnboardingTargetDialect(language)),
    ),
  );
  dispatch(
    asGuess("activeTargetLocale", setTargetGender(getInitialOnboardingTargetGender(language))),
  );
  dispatch(asGuess("activeTargetLocale", setActiveTargetLocale(language.languageCode)));
}

function isInUse(locale: string): boolean {
  const state = getStore().getState();
  return locale === selectTargetLocale(state) || locale === selectUserLocale(state);
}

export const loadTranslations: Load<Payload<typeof fetchTranslations>> = async (
  { locale },
  isWanted,
) => {
  const answer = await askForPhrases(locale);
  tellPhrasesFetched(locale, answer.ok);
  if (!answer.ok) return answer;
  if (!isWanted()) return undefined;
  const { culture, list } = answer.value;
  storePhrases({ culture, list });
  // Screens look phrases up by the chosen locale, even if the backend calls it otherwise.
  if (culture !== locale && isInUse(locale)) storePhrases({ culture: locale, list });
  return undefined;
};

export const loadContentGroups: Load<Payload<typeof fetchContentGroups>> = async (
  { locale },
  isWanted,
) => {
  const packages = selectPackageKeysToAskFor(getStore().getState());
  const answer = await askForContentGroups(locale, packages, getConfiguredCountryCode());
  if (!answer.ok) return answer;
  if (!isWanted()) return undefined;
  const { culture, list } = answer.value;
  storeContentGroups({ culture: isInUse(locale) ? locale : culture, list }, packages);
  return undefined;
};

export const loadContentEntryPoint: Load<Payload<typeof fetchContentEntryPoint>> = async (
  { entryPointKey },
  isWanted,
) => {
  const packages = selectPackageKeysToAskFor(getStore().getState());
  const answer = await askForEntryPoint(entryPointKey, packages);
  if (!answer.ok) return answer;
  if (!isWanted()) return undefined;
  const contentGroupIds = answer.value;
  getStore().dispatch(
    contentGroupIds.length === 0
      ? clearContentEntryPoint({ entryPointKey })
      : setContentEntryPoint({ entryPointKey, entryPoint: { contentGroupIds } }),
  );
  return undefined;
};

/** After a failure the stored pictures stay, without a notice. */
export async function loadLabelImages(): Promise<void> {
  const address = ApiEndpoints.getPhraseImages();
  const answer = await askBackend(address, readRecord<NonNullable<LabelImages>>());
  if (answer.ok && Object.keys(answer.value).length > 0)
    getStore().dispatch(setLabelImages({ labelImages: answer.value }));
}
