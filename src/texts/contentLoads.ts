import type { UnknownAction } from "@reduxjs/toolkit";
import type { SagaIterator } from "redux-saga";
import { call, put, select } from "redux-saga/effects";
import type { RootState } from "#/core/store";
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
import { ApiEndpoints } from "#/services/apiEndpoints";
import type {
  AppText,
  ContentGroup,
  Language,
  PhraseTranslation,
  PublicPackage,
} from "#/services/records";
import {
  getRemoteConfigValue,
  INITIAL_ONBOARDING_TARGET_LANGUAGE_REMOTE_CONFIG_KEY,
} from "#/services/remoteConfig";
import { type fetchAppTexts, setAppTexts } from "./appTextsSection";
import {
  type ContentAnswer,
  fetchContent,
  fetchPublicPackageList,
  readList,
  requestContent,
} from "./contentAnswers";
import {
  clearContentEntryPoint,
  type fetchContentEntryPoint,
  setContentEntryPoint,
} from "./contentEntryPointsSection";
import {
  type fetchContentGroups,
  setContentGroupPackageMembership,
  setContentGroups,
} from "./contentGroupsSection";
import { collectPackageMembershipById } from "./contentPackages";
import { readAppText, readContentGroup, readLanguage, readPhrase } from "./contentRecords";
import { getConfiguredCountryCode } from "./countryCode";
import {
  getInitialOnboardingTargetDialect,
  getInitialOnboardingTargetGender,
  selectInitialOnboardingTargetLanguage,
} from "./initialPatientLanguage";
import { type fetchLanguages, setLanguages } from "./languagesSection";
import { setPublicPackages } from "./neighbourRequests";
import { selectEffectivePackageKeys, selectPublicPackages } from "./packagesInForce";
import { type fetchTranslations, setTranslations } from "./translationsSection";

type Payload<Creator extends (payload: never) => { payload: unknown }> =
  ReturnType<Creator>["payload"];

/** Asked after each wait: false when a newer answer is stored, or the user has signed out. */
export type IsWanted = () => boolean;

export function* loadAppTexts(
  { culture, shouldSetUserLocale }: Payload<typeof fetchAppTexts>,
  isWanted: IsWanted,
): SagaIterator<void> {
  const answer: ContentAnswer<AppText> = yield call(
    fetchContent<AppText>,
    ApiEndpoints.getAppTexts(culture),
    culture,
    readAppText,
  );
  if (!isWanted()) return;
  yield put(setAppTexts({ culture: answer.culture, appTexts: answer.list }));
  if (!shouldSetUserLocale) return;
  // A refresh leaves the languages alone: setting the locale also resets the one that staff speak in live translation.
  if (answer.culture === (yield select(selectUserLocale))) return;
  const chosen: string | undefined = yield select(selectUserSelectedUserLocale);
  if (!chosen || chosen === culture) yield put(setUserLocale({ newCulture: answer.culture }));
}

export function* loadLanguages(
  { culture, shouldSetTargetLanguage }: Payload<typeof fetchLanguages>,
  isWanted: IsWanted,
): SagaIterator<void> {
  const answer: ContentAnswer<Language> = yield call(
    fetchContent<Language>,
    ApiEndpoints.getLanguages(culture),
    culture,
    readLanguage,
  );
  if (!isWanted()) return;
  yield put(setLanguages({ culture: answer.culture, languages: answer.list }));
  if (!shouldSetTargetLanguage) return;
  if (!(yield select(selectTargetLocale))) yield* chooseFirstPatientLanguage(answer);
  yield put(setFunctionalOnboardingCompleted(true));
}

function* chooseFirstPatientLanguage({
  list,
  culture,
}: ContentAnswer<Language>): SagaIterator<void> {
  const mayUseAll: boolean = yield select(
    (state: RootState) => state.liveTranslate.isAllowedToUseLiveTranslate,
  );
  const remoteValue = getRemoteConfigValue(INITIAL_ONBOARDING_TARGET_LANGUAGE_REMOTE_CONFIG_KEY);
  const language = selectInitialOnboardingTargetLanguage({
    languages: mayUseAll ? list : list.filter(({ capabilities }) => capabilities.verifiedPhrases),
    userLocale: culture,
    remoteConfigLanguageCode: remoteValue.asString(),
    remoteConfigSource: remoteValue.getSource(),
  });
  if (!language) return;
  yield put(setActiveTargetLiveTranslateDialect(getInitialOnboardingTargetDialect(language)));
  yield put(setTargetGender(getInitialOnboardingTargetGender(language)));
  yield put(setActiveTargetLocale(language.languageCode));
}

export function* loadTranslations(
  { locale }: Payload<typeof fetchTranslations>,
  isWanted: IsWanted,
): SagaIterator<void> {
  const answer: ContentAnswer<PhraseTranslation> = yield call(
    fetchContent<PhraseTranslation>,
    ApiEndpoints.getPhrases(locale),
    locale,
    readPhrase,
  );
  if (!isWanted()) return;
  yield put(setTranslations({ culture: answer.culture, translations: answer.list }));
  // Patients' phrases are looked up under the language that was picked, whatever the backend calls it.
  if (answer.culture !== locale && locale === (yield select(selectTargetLocale))) {
    yield put(setTranslations({ culture: locale, translations: answer.list }));
  }
}

let packagesUnderWay: Promise<PublicPackage[]> | undefined;

/** The content groups and all entry points ask at once; one request serves them. */
function fetchPackagesOnce(culture: string | undefined): Promise<PublicPackage[]> {
  packagesUnderWay ??= fetchPublicPackageList(culture).finally(() => {
    packagesUnderWay = undefined;
  });
  return packagesUnderWay;
}

function* getEffectivePackageNames(isWanted: IsWanted): SagaIterator<string[]> {
  const known: PublicPackage[] = yield select(selectPublicPackages);
  if (known.length === 0) {
    const packages: PublicPackage[] = yield call(fetchPackagesOnce, yield select(selectUserLocale));
    if (isWanted() && (yield select(selectPublicPackages)) === known)
      yield put(setPublicPackages(packages));
  }
  return yield select(selectEffectivePackageKeys);
}

export function* loadContentGroups(
  { locale }: Payload<typeof fetchContentGroups>,
  isWanted: IsWanted,
): SagaIterator<void> {
  const keys: string[] = yield* getEffectivePackageNames(isWanted);
  const countryCode = getConfiguredCountryCode();
  const answer: ContentAnswer<ContentGroup> = yield call(
    fetchContent<ContentGroup>,
    ApiEndpoints.getContentGroups(locale, keys, countryCode),
    locale,
    readContentGroup,
  );
  if (!isWanted()) return;
  yield put(setContentGroups({ contentGroups: answer.list, culture: answer.culture, countryCode }));
  yield put(
    setContentGroupPackageMembership({
      packageMembershipById: collectPackageMembershipById(answer.list),
    }),
  );
}

export function* loadContentEntryPoint(
  { entryPointKey }: Payload<typeof fetchContentEntryPoint>,
  isWanted: IsWanted,
): SagaIterator<void> {
  const keys: string[] = yield* getEffectivePackageNames(isWanted);
  const response: Response = yield call(
    requestContent,
    ApiEndpoints.getContentEntryPoint(entryPointKey, keys),
  );
  const entries: { contentGroupIds?: number[] }[] =
    response.status === 204 ? [] : yield call(readList<{ contentGroupIds?: number[] }>, response);
  if (!isWanted()) return;
  const contentGroupIds = [...new Set(entries.flatMap((entry) => entry.contentGroupIds ?? []))];
  const store: UnknownAction =
    entries.length === 0
      ? clearContentEntryPoint({ entryPointKey })
      : setContentEntryPoint({ entryPointKey, entryPoint: { contentGroupIds } });
  yield put(store);
}
