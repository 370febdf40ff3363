import type { PayloadAction, UnknownAction } from "@reduxjs/toolkit";
import { eventChannel, type SagaIterator } from "redux-saga";
import { call, put, select, takeEvery } from "redux-saga/effects";
import type { RootState } from "#/core/store";
import { selectHasEnteredApp, selectUserLocale } from "#/state/settingsSection";
import { signOut } from "#/state/signOut";
import { safely } from "#/state/worker";
import { whenNetworkReturns } from "#/platform/network/whenNetworkReturns";
import { ApiEndpoints } from "#/services/apiEndpoints";
import { callLmrApi } from "#/services/backendClient";
import { fetchAppTexts, selectAppTexts } from "./appTextsSection";
import {
  fetchContentEntryPoint,
  fetchContentEntryPointError,
  selectRawContentEntryPointsState,
} from "./contentEntryPointsSection";
import {
  fetchContentGroups,
  fetchContentGroupsError,
  getCachedContentGroups,
  selectContentGroupsState,
} from "./contentGroupsSection";
import {
  type IsWanted,
  loadAppTexts,
  loadContentEntryPoint,
  loadContentGroups,
  loadLanguages,
  loadTranslations,
} from "./contentLoads";
import { getConfiguredCountryCode } from "./countryCode";
import { alertGeneralUntilClosed } from "./generalAlert";
import { fetchLabelImages, type LabelImages, setLabelImages } from "./labelImagesSection";
import { fetchLanguages, selectLanguages } from "./languagesSection";
import { fetchTranslations, selectTranslations } from "./translationsSection";

/** A try that took longer than this isn't repeated at once: the user hears of it instead of waiting four times. */
const QUICK_FAILURE_MS = 20_000;

/** Tries that callers grant a fetch beyond the first. */
export const CONTENT_FETCH_RETRIES = 3;

interface Fetch<P extends { retryCount?: number }> {
  request: ((payload: P) => PayloadAction<P>) & { type: string };
  load: (payload: P, isWanted: IsWanted) => SagaIterator<void>;
  /** What is fetched, such as a culture: later answers to the same question win. */
  subject: (payload: P) => string;
  /** Whether the store already serves the user, so that a failure needs no further try and no notice. */
  isServed: (state: RootState, payload: P) => boolean;
  /** Clears the loading flag of the section. */
  giveUp?: () => UnknownAction;
  isSilent?: (payload: P) => boolean;
  /** App texts and languages are for signed-out screens too; the rest belongs to the signed-in user. */
  outlivesSignOut?: boolean;
}

const baseLanguage = (culture: string): string => culture.split("-")[0]!.toLowerCase();

/** Fetches the content that the fetch actions ask for, with retries, one notice and recovery. */
export function* entityLoaderSaga(): SagaIterator<void> {
  const storedRuns = new Map<string, number>();
  const failedFetches = new Map<
    string,
    { request: UnknownAction; outlivesSignOut: boolean; isAnnounced: boolean }
  >();
  let runCount = 0;
  let signOutCount = 0;
  let isNoticeOpen = false;

  function* sendFailedFetches(): SagaIterator<void> {
    const requests = Array.from(failedFetches.values(), ({ request }) => request);
    for (const request of requests) yield put(request);
  }

  /** One notice for all that fail. Closing it tries everything again. */
  function* announce(): SagaIterator<void> {
    if (isNoticeOpen) return;
    isNoticeOpen = true;
    try {
      yield call(alertGeneralUntilClosed);
    } finally {
      isNoticeOpen = false;
    }
    yield* sendFailedFetches();
  }

  function handle<P extends { retryCount?: number }>(fetch: Fetch<P>) {
    return takeEvery(
      fetch.request.type,
      safely(function* runFetch({ payload }: PayloadAction<P>): SagaIterator<void> {
        const key = `${fetch.request.type}|${fetch.subject(payload)}`;
        const run = ++runCount;
        const signOutsBefore = signOutCount;
        const startedAt = Date.now();
        const isSameUser = () => fetch.outlivesSignOut === true || signOutCount === signOutsBefore;
        try {
          yield* fetch.load(payload, () => {
            if (!isSameUser() || run < (storedRuns.get(key) ?? 0)) return false;
            storedRuns.set(key, run);
            return true;
          });
          failedFetches.delete(key);
          return;
        } catch {
          if (!isSameUser()) return;
        }
        const isServed: boolean = yield select(fetch.isServed, payload);
        const isQuick = Date.now() - startedAt < QUICK_FAILURE_MS;
        if (!isServed && isQuick && (payload.retryCount ?? 0) > 0) {
          yield put(fetch.request({ ...payload, retryCount: payload.retryCount! - 1 }));
          return;
        }
        if (fetch.giveUp) yield put(fetch.giveUp());
        const wasAnnounced = failedFetches.get(key)?.isAnnounced ?? false;
        const isSilent = isServed || (fetch.isSilent?.(payload) ?? false);
        failedFetches.set(key, {
          request: fetch.request({ ...payload, retryCount: CONTENT_FETCH_RETRIES }),
          outlivesSignOut: fetch.outlivesSignOut ?? false,
          isAnnounced: wasAnnounced || !isSilent,
        });
        // Someone at work is told once; a first start can't go on, so there the notice is also the way to try again.
        if (!isSilent && !(wasAnnounced && (yield select(selectHasEnteredApp)))) yield* announce();
      }),
    );
  }

  yield handle({
    request: fetchTranslations,
    load: loadTranslations,
    subject: ({ locale }) => locale,
    isServed: (state, { locale }) => {
      const translations = selectTranslations(state);
      const userLocale = selectUserLocale(state);
      if (translations[locale]) return true;
      return (
        !!userLocale &&
        baseLanguage(userLocale) === baseLanguage(locale) &&
        !!translations[userLocale]
      );
    },
  });
  yield handle({
    request: fetchContentGroups,
    load: loadContentGroups,
    subject: ({ locale }) => locale,
    isServed: (state) => {
      const userLocale = selectUserLocale(state);
      const { contentGroups } = selectContentGroupsState(state);
      return (
        !!userLocale &&
        !!getCachedContentGroups(contentGroups, userLocale, getConfiguredCountryCode())
      );
    },
    giveUp: fetchContentGroupsError,
  });
  yield handle({
    request: fetchContentEntryPoint,
    load: loadContentEntryPoint,
    subject: ({ entryPointKey }) => entryPointKey,
    isServed: (state, { entryPointKey }) =>
      !!selectRawContentEntryPointsState(state).entryPoints[entryPointKey],
    giveUp: fetchContentEntryPointError,
  });
  yield handle({
    request: fetchLanguages,
    load: loadLanguages,
    subject: ({ culture }) => culture,
    isServed: (state) => !!selectLanguages(state)[selectUserLocale(state) ?? ""],
    outlivesSignOut: true,
  });
  yield handle({
    request: fetchAppTexts,
    load: loadAppTexts,
    subject: ({ culture }) => culture,
    isServed: (state, { culture }) => !!selectAppTexts(state)[culture],
    isSilent: ({ showErrorOnFailure = true }) => !showErrorOnFailure,
    outlivesSignOut: true,
  });
  yield takeEvery(fetchLabelImages.type, safely(fetchLabelImagesSaga));

  yield takeEvery(signOut, function forgetUser() {
    signOutCount += 1;
    for (const [key, { outlivesSignOut }] of failedFetches)
      if (!outlivesSignOut) failedFetches.delete(key);
  });
  yield takeEvery(
    eventChannel<true>((emit) => whenNetworkReturns(() => emit(true))),
    safely(sendFailedFetches),
  );
}

/** Pictures are an extra: a failure keeps the earlier ones and shows nothing. */
function* fetchLabelImagesSaga(): SagaIterator<void> {
  try {
    const response: Response = yield call(callLmrApi, ApiEndpoints.getPhraseImages());
    if (!response.ok) return;
    const labelImages: LabelImages = yield call([response, response.json]);
    if (typeof labelImages !== "object" || Array.isArray(labelImages)) return;
    yield put(setLabelImages({ labelImages }));
  } catch {
    // Stays as it was.
  }
}
