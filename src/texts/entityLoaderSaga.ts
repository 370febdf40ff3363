/*
 * Starts a content load for each fetch action and ties the loads to the life of the saga. The
 * watchers share one `ContentLoader`, and each hands it the action's type and payload with a
 * description of the fetch: how to load, what the request is about and whether stored content
 * already serves the user. Label images are loaded without it. A sign-out makes the loader forget
 * the user, and the end of the saga stops it.
 */
import type { PayloadAction } from "@reduxjs/toolkit";
import type { SagaIterator } from "redux-saga";
import { call, take, takeEvery } from "redux-saga/effects";
import { selectUserLocale } from "#/state/settingsSection";
import { signOut } from "#/state/signOut";
import { safely } from "#/state/worker";
import { baseLanguage } from "./baseLanguage";
import { fetchAppTexts, selectAppTexts } from "./appTextsSection";
import { forgetFailedPhrases } from "./awaitedPhrases";
import {
  fetchContentEntryPoint,
  fetchContentEntryPointError,
  selectRawContentEntryPointsState,
} from "./contentEntryPointsSection";
import { fetchContentGroups, fetchContentGroupsError } from "./contentGroupsSection";
import { type ContentFetch, ContentLoader } from "./ContentLoader";
import {
  loadAppTexts,
  loadContentEntryPoint,
  loadContentGroups,
  loadLabelImages,
  loadLanguages,
  loadTranslations,
} from "./contentLoads";
import { fetchLabelImages } from "./labelImagesSection";
import { fetchLanguages, selectLanguages } from "./languagesSection";
import { getStoredContentGroups } from "./storeContent";
import { fetchTranslations, selectTranslations } from "./translationsSection";

/** How often loaders repeat a failed request before the user is told. */
export const CONTENT_FETCH_RETRIES = 3;

/** Fetches content for the fetch actions. */
export function* entityLoaderSaga(): SagaIterator<void> {
  const loader = new ContentLoader();

  const watch = <P extends { retryCount?: number }>(
    { type }: ((payload: P) => PayloadAction<P>) & { type: string },
    fetch: ContentFetch<P>,
  ) =>
    takeEvery(
      type,
      safely(function* fetchContent({ payload }: PayloadAction<P>): SagaIterator<void> {
        // Called through an arrow function, so that `run` keeps the loader as its `this`.
        yield call(() => loader.run(type, fetch, payload));
      }),
    );

  yield watch(fetchTranslations, {
    load: loadTranslations,
    subject: ({ locale }) => locale,
    // Phrases in the user's related language count too: with "en-US" stored for the user, "en-GB"
    // is served and "de-DE" isn't.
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
  yield watch(fetchContentGroups, {
    load: loadContentGroups,
    subject: ({ locale }) => locale,
    // Asks about the user's own language, not the requested one: groups stored for it keep the
    // screens filled if another language fails.
    isServed: (state) => !!getStoredContentGroups(state, selectUserLocale(state) ?? ""),
    giveUp: fetchContentGroupsError,
  });
  yield watch(fetchContentEntryPoint, {
    load: loadContentEntryPoint,
    subject: ({ entryPointKey }) => entryPointKey,
    isServed: (state, { entryPointKey }) =>
      !!selectRawContentEntryPointsState(state).entryPoints[entryPointKey],
    giveUp: fetchContentEntryPointError,
  });
  yield watch(fetchLanguages, {
    load: loadLanguages,
    subject: ({ culture }) => culture,
    isServed: (state) => !!selectLanguages(state)[selectUserLocale(state) ?? ""],
    outlivesSignOut: true,
  });
  yield watch(fetchAppTexts, {
    load: loadAppTexts,
    subject: ({ culture }) => culture,
    isServed: (state, { culture }) => !!selectAppTexts(state)[culture],
    // A missing `showErrorOnFailure` counts as true, so a failure is silent only if the action
    // asks for it.
    isSilent: ({ showErrorOnFailure = true }) => !showErrorOnFailure,
    outlivesSignOut: true,
  });
  yield takeEvery(
    fetchLabelImages.type,
    safely(function* fetchImages(): SagaIterator<void> {
      yield call(loadLabelImages);
    }),
  );
  yield takeEvery(signOut, () => {
    loader.forgetUser();
    forgetFailedPhrases();
  });

  try {
    // Keeps the saga waiting while the watchers run. Without it, `finally` would stop the loader
    // right after the setup and not when the saga is cancelled or the store's channel ends.
    yield take("the end of the store");
  } finally {
    loader.stop();
  }
}
