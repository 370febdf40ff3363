import type { Answer, Failure } from "#/services/askBackend";
import type { PayloadAction } from "@reduxjs/toolkit";
import { buffers, type Channel, eventChannel, type SagaIterator } from "redux-saga";
import {
  actionChannel,
  call,
  delay,
  flush,
  fork,
  put,
  race,
  select,
  take,
  takeEvery,
  takeLatest,
} from "redux-saga/effects";
import type { RootState } from "#/state/RootState";
import {
  addClinicPlaylist,
  addPlaylist,
  fetchClinicPlaylists,
  removePlaylist,
  selectAreClinicPlaylistsKnown,
  setClinicPlaylists,
  setPersonalPlaylists,
  updateClinicPlaylist,
  updatePlaylist,
} from "#/library/playlistsSection";
import {
  addYourLibraryItem,
  removeYourLibraryItem,
  selectCurrentClinic,
  setOrganization,
  setYourLibraryItems,
} from "#/organization/accountSection";
import { whenNetworkReturns } from "#/platform/network/whenNetworkReturns";
import { waitForNextFrame } from "#/platform/scheduling/waitForNextFrame";
import { isOnline } from "#/services/backendClient";
import type {
  Clinic,
  Culture,
  Language,
  PhraseTranslation,
  TranslationVariant,
} from "#/services/records";
import { FirebaseCrashlyticsLogger } from "#/services/telemetry/FirebaseCrashlyticsLogger";
import { signOut } from "#/state/signOut";
import { setCurrentDownloadLanguage } from "#/state/uiSection";
import { safely } from "#/state/worker";
import { askForPhrases, type InCulture } from "#/texts/contentRequests";
import { selectTranslations, setTranslations } from "#/texts/translationsSection";
import { hasSoundName } from "../sounds/hasSoundName";
import { fetchSound, isSoundKept } from "../sounds/soundFiles";
import {
  addOfflineLanguage,
  DownloadStatus,
  type DownloadedSoundUpdate,
  LANGUAGE_DOWNLOAD_REQUEST,
  type LanguageDownloadRequest,
  PREPARE_LANGUAGE_DOWNLOAD,
  type PrepareLanguageDownload,
  prepareLanguageDownload,
  removeOfflineLanguage,
  requestLanguageDownload,
  selectDownloadedSounds,
  selectOfflineLanguages,
  startSyncingOfflineLanguages,
  updateDownloadedSounds,
} from "../soundSections";
import { selectDownloadTargetLabels, selectUnknownPhrases } from "./selectDownloadTargets";

const SMALLEST_BATCH = 11;

const FIRST_PAUSE_MS = 30_000;
const LONGEST_PAUSE_MS = 30 * 60_000;

/** Some sounds of a language couldn't be downloaded, although there is a network. */
const DOWNLOAD_FAILED = "LANGUAGE_DOWNLOAD_FAILED";

/** Actions that may change which sounds are needed. */
const libraryChanges = [
  setYourLibraryItems,
  addYourLibraryItem,
  removeYourLibraryItem,
  setPersonalPlaylists,
  setClinicPlaylists,
  addPlaylist,
  addClinicPlaylist,
  removePlaylist,
  updatePlaylist,
  updateClinicPlaylist,
].map(({ type }) => type);

/** Downloads the sounds of the offline languages in the background, one language at a time. */
export function* soundSaga(): SagaIterator<void> {
  yield fork(watchLanguageDownloadRequests);
  yield fork(watchPrepareLanguageDownload);
  yield takeEvery(startSyncingOfflineLanguages.type, safely(syncDownloadProgress));
  yield takeEvery(addOfflineLanguage.type, safely(offlineLanguageAdded));
  yield takeEvery(libraryChanges, safely(syncIfAnyLanguageIsOffline));
  yield takeEvery(
    eventChannel<true>((emit) => whenNetworkReturns(() => emit(true))),
    safely(syncIfAnyLanguageIsOffline),
  );
  yield fork(retryFailedDownloads);
}

/** Repeats failed downloads after growing pauses. */
function* retryFailedDownloads(): SagaIterator<void> {
  let pause = FIRST_PAUSE_MS;
  const retry = safely(function* retryDownloads(): SagaIterator<void> {
    yield delay(pause);
    pause = Math.min(2 * pause, LONGEST_PAUSE_MS);
    if (yield select(selectIsSignedIn)) yield* syncIfAnyLanguageIsOffline();
  });
  yield takeLatest(DOWNLOAD_FAILED, retry);
  yield takeEvery(updateDownloadedSounds, ({ payload }) => {
    if (!payload.updates.some(hasFailed)) pause = FIRST_PAUSE_MS;
  });
}

const hasFailed = ({ downloadStatus }: DownloadedSoundUpdate) =>
  downloadStatus === DownloadStatus.Failed;

function* offlineLanguageAdded({
  payload,
}: PayloadAction<{ language: Language }>): SagaIterator<void> {
  yield* fetchWardPhrases();
  yield put(prepareLanguageDownload(payload.language));
}

/** Fetches the clinic's playlists, whose phrases are downloaded too. Their arrival starts another download. */
function* fetchWardPhrases(): SagaIterator<void> {
  const clinic: Clinic | null = yield select(selectCurrentClinic);
  if (clinic) yield put(fetchClinicPlaylists(clinic.id));
}

function* syncIfAnyLanguageIsOffline(): SagaIterator<void> {
  const languages: Language[] = yield select(selectOfflineLanguages);
  if (languages.length > 0) yield put(startSyncingOfflineLanguages());
}

/** Starts with the language that is being downloaded. */
function* syncDownloadProgress(): SagaIterator<void> {
  const languages: Language[] = yield select(selectOfflineLanguages);
  if (languages.length > 0 && !(yield select(selectAreClinicPlaylistsKnown)))
    yield* fetchWardPhrases();
  const current: Language | undefined = yield select(selectCurrentDownloadLanguage);
  if (current) yield put(prepareLanguageDownload(current));
  for (const language of languages)
    if (language.id !== current?.id) yield put(prepareLanguageDownload(language));
}

const selectCurrentDownloadLanguage = (state: RootState) => state.ui.currentDownloadLanguage;
const selectIsSignedIn = (state: RootState) => state.auth.isSignedIn;

/**
 * Handles the actions of a type one after the other, in the order in which they came. A sign-out cancels the running
 * one and all that wait.
 */
function* inTurn<Action extends object>(
  type: string,
  worker: (action: Action) => SagaIterator<void>,
): SagaIterator<void> {
  const waiting: Channel<Action> = yield actionChannel(type, buffers.expanding());
  const handle = safely(worker);
  while (true) {
    const action: Action = yield take(waiting);
    if (!(yield select(selectIsSignedIn))) continue;
    const { isOver } = yield race({ done: call(handle, action), isOver: take(signOut) });
    if (isOver) yield flush(waiting);
  }
}

function* watchPrepareLanguageDownload(): SagaIterator<void> {
  yield* inTurn(PREPARE_LANGUAGE_DOWNLOAD, prepareLanguage);
}
function* watchLanguageDownloadRequests(): SagaIterator<void> {
  yield* inTurn(LANGUAGE_DOWNLOAD_REQUEST, downloadLanguage);
}

function* prepareLanguage({ language }: PrepareLanguageDownload): SagaIterator<void> {
  const { languageCode } = language;
  try {
    const failure: Failure | undefined = yield* fetchMissingPhrases(languageCode);
    // The sounds of the stored phrases are downloaded even if newer phrases can't be fetched.
    if ((yield select(selectTranslations))[languageCode]) {
      const labels: PhraseTranslation[] = yield select(selectDownloadTargetLabels, languageCode);
      yield put(requestLanguageDownload(language, labels));
    }
    if (failure) throw new Error(`The phrases could not be had: ${failure.why}`);
  } catch (error) {
    FirebaseCrashlyticsLogger.logLanguageDownloadFailed(languageCode, error);
    yield put({ type: DOWNLOAD_FAILED });
  }
}

/** Fetches a language's phrases if there are none yet, or if a playlist contains an unknown one. */
function* fetchMissingPhrases(culture: Culture): SagaIterator<Failure | undefined> {
  const { downloadsByCulture }: ReturnType<typeof selectDownloadedSounds> =
    yield select(selectDownloadedSounds);
  const unknown: string[] = yield select(selectUnknownPhrases, culture);
  const isAnyAwaited = unknown.some(
    (phrase) => downloadsByCulture[culture]?.[phrase] === undefined,
  );
  if (!isAnyAwaited && (yield select(selectTranslations))[culture]) return undefined;
  const answer: Answer<InCulture<PhraseTranslation>> = yield call(askForPhrases, culture);
  if (!answer.ok) return answer;
  yield put(setTranslations({ culture, translations: answer.value.list }));
  const untranslated: string[] = yield select(selectUnknownPhrases, culture);
  const updates = untranslated.map((checksum) => ({
    culture,
    checksum,
    downloadStatus: DownloadStatus.NotFound,
  }));
  if (updates.length > 0) yield put(updateDownloadedSounds({ updates }));
  return undefined;
}

function* downloadLanguage({
  language,
  labelsToDownload,
}: LanguageDownloadRequest): SagaIterator<void> {
  const languages: Language[] = yield select(selectOfflineLanguages);
  const isWanted = languages.some(({ id }) => id === language.id);
  if (!isWanted) return;
  try {
    yield race({
      task: call(syncOfflineLanguage, language, labelsToDownload),
      downloadCancelled: take(
        (action: unknown) =>
          removeOfflineLanguage.match(action) && action.payload.language.id === language.id,
      ),
      organizationUnselected: take(
        (action: unknown) => setOrganization.match(action) && !action.payload,
      ),
    });
  } finally {
    yield put(setCurrentDownloadLanguage(undefined));
  }
}

interface PendingDownload {
  label: PhraseTranslation;
  variant: TranslationVariant;
}

/** The sounds that have to be downloaded, without those that don't exist. */
function getPendingDownloads(
  statuses: Record<string, DownloadStatus>,
  label: PhraseTranslation,
): PendingDownload[] {
  return label.variants
    .filter(hasSoundName)
    .filter(({ soundChecksum }) => {
      const status = statuses[soundChecksum];
      return status !== DownloadStatus.Succeeded && status !== DownloadStatus.NotFound;
    })
    .map((variant) => ({ label, variant }));
}

/** Splits the sounds into batches, with all sounds of a phrase in the same one. */
function toBatches(
  statuses: Record<string, DownloadStatus>,
  labels: readonly PhraseTranslation[],
): PendingDownload[][] {
  const batches: PendingDownload[][] = [];
  let batch: PendingDownload[] = [];
  for (const label of labels) {
    batch.push(...getPendingDownloads(statuses, label));
    if (batch.length < SMALLEST_BATCH) continue;
    batches.push(batch);
    batch = [];
  }
  return batch.length > 0 ? [...batches, batch] : batches;
}

function* syncOfflineLanguage(
  language: Language,
  labels: readonly PhraseTranslation[],
): SagaIterator<void> {
  const culture = language.languageCode;
  const { downloadsByCulture }: ReturnType<typeof selectDownloadedSounds> =
    yield select(selectDownloadedSounds);
  const batches = toBatches(downloadsByCulture[culture] ?? {}, labels);
  if (batches.length === 0) return;
  yield put(setCurrentDownloadLanguage(language));
  yield call(waitForNextFrame);

  const updates: DownloadedSoundUpdate[] = [];
  for (const batch of batches) {
    const results: DownloadedSoundUpdate[] = yield call(downloadBatch, language, batch);
    const hasFailures = results.some(hasFailed);
    // Without a network the download hasn't failed: it continues when the network returns.
    const isCutOff = hasFailures && !(yield call(isOnline));
    updates.push(...results.filter((result) => !isCutOff || !hasFailed(result)));
    if (isCutOff) break;
  }
  yield put(updateDownloadedSounds({ updates }));
  if (updates.some(hasFailed)) yield put({ type: DOWNLOAD_FAILED });
}

const downloadBatch = (language: Language, batch: readonly PendingDownload[]) =>
  Promise.all(
    batch.map(async ({ label, variant }): Promise<DownloadedSoundUpdate> => {
      const downloadStatus = await downloadVariantSound(variant, label, language);
      return { culture: language.languageCode, checksum: variant.soundChecksum, downloadStatus };
    }),
  );

async function downloadVariantSound(
  variant: TranslationVariant,
  { id: labelId }: PhraseTranslation,
  { languageCode: culture }: Language,
): Promise<DownloadStatus> {
  const sound = { labelId, culture, variant };
  if (await isSoundKept(sound).catch(() => false)) return DownloadStatus.Succeeded;
  const fetched = await fetchSound(sound);
  if (fetched.outcome === "kept") return DownloadStatus.Succeeded;
  if (fetched.outcome === "none") return DownloadStatus.NotFound;
  FirebaseCrashlyticsLogger.logTranslationSoundDownloadFailed(
    { labelId, cultureCode: culture, targetGender: variant.type },
    fetched.error,
  );
  return DownloadStatus.Failed;
}
