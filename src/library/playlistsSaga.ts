import type { Action, PayloadAction } from "@reduxjs/toolkit";
import type { SagaIterator } from "redux-saga";
import { call, put, select, takeEvery } from "redux-saga/effects";
import type { RootState } from "#/state/RootState";
import {
  selectOnlyDownloadPlaylistSounds,
  startSyncingOfflineLanguages,
} from "#/content/soundSections";
import { selectCurrentClinic } from "#/organization/accountSection";
import type { Answer } from "#/services/askBackend";
import type { Clinic, Id, Playlist } from "#/services/records";
import { createRepeater, type Repeater } from "#/services/createRepeater";
import { createLatestOnly, type LatestOnly } from "#/state/latestOnly";
import { signOut } from "#/state/signOut";
import { getStore } from "#/state/storeHandle";
import { safely } from "#/state/worker";
import { sameData } from "#/texts/sameData";
import { fetchPlaylists } from "./playlistCalls";
import { countSettledChanges, forgetPlaylistChanges, withChangesUnderWay } from "./playlistChanges";
import {
  fetchClinicPlaylists,
  fetchClinicPlaylistsFailed,
  fetchClinicPlaylistsSucceeded,
  fetchPersonalPlaylists,
  fetchPersonalPlaylistsFailed,
  fetchPersonalPlaylistsSucceeded,
  selectClinicPlaylistsRaw,
  selectDevicePlaylistsRaw,
  setClinicPlaylists,
  setPersonalPlaylists,
} from "./playlistsSection";

interface PlaylistKind {
  fetches: LatestOnly;
  question: Repeater;
  ask: (clinicId?: Id) => Action;
  selectStored: (state: RootState) => Playlist[];
  set: (playlists: Playlist[], clinicId?: Id) => Action;
  /** Whether the stored playlists belong to this clinic. */
  isStoredFor: (state: RootState, clinicId?: Id) => boolean;
  succeeded: () => Action;
  failed: () => Action;
}

const personal: PlaylistKind = {
  fetches: createLatestOnly(),
  question: createRepeater(),
  ask: () => fetchPersonalPlaylists(),
  selectStored: selectDevicePlaylistsRaw,
  set: setPersonalPlaylists,
  isStoredFor: () => true,
  succeeded: fetchPersonalPlaylistsSucceeded,
  failed: fetchPersonalPlaylistsFailed,
};
const clinics: PlaylistKind = {
  fetches: createLatestOnly(),
  question: createRepeater(),
  ask: (clinicId) => fetchClinicPlaylists(clinicId!),
  selectStored: selectClinicPlaylistsRaw,
  set: setClinicPlaylists,
  isStoredFor: ({ entities }, clinicId) => entities.playlists.clinicPlaylistsOwner === clinicId,
  succeeded: fetchClinicPlaylistsSucceeded,
  failed: fetchClinicPlaylistsFailed,
};

/** Fetches and stores playlists. Of concurrent fetches of the same kind, only the last one counts. */
function* refresh(kind: PlaylistKind, clinicId?: Id): SagaIterator<void> {
  const { fetches, question, ask, selectStored, isStoredFor, set, succeeded, failed } = kind;
  const isLatest = fetches.begin();
  let before: Playlist[];
  let settledBefore: number;
  let answer: Answer<Playlist[]>;
  do {
    before = yield select(selectStored);
    settledBefore = countSettledChanges();
    answer = yield call(fetchPlaylists, clinicId);
    if (!isLatest()) return;
    // Asks again if a playlist was changed here meanwhile: the answer may be older than that.
  } while (
    answer.ok &&
    (before !== (yield select(selectStored)) || settledBefore !== countSettledChanges())
  );
  const isForThis: boolean = yield select(isStoredFor, clinicId);
  if (!answer.ok && answer.why !== "refused") {
    yield put(failed());
    // Tries again if nothing is stored: the library would look empty.
    if (!isForThis || before.length === 0)
      question.repeat(() => getStore().dispatch(ask(clinicId)));
    return;
  }
  question.stop();
  const playlists = answer.ok ? withChangesUnderWay(answer.value, clinicId) : before;
  if (answer.ok && (!isForThis || !sameData(playlists, before))) {
    yield put(set(playlists, clinicId));
    if (yield select(selectOnlyDownloadPlaylistSounds)) yield put(startSyncingOfflineLanguages());
  }
  yield put(succeeded());
}

function* refreshPersonalPlaylists(): SagaIterator<void> {
  yield* refresh(personal);
}

function* refreshClinicPlaylists({ payload }: PayloadAction<Clinic["id"]>): SagaIterator<void> {
  const current: Clinic | null = yield select(selectCurrentClinic);
  // Another clinic has been chosen since, which has a fetch of its own.
  if (current && current.id !== payload) yield put(fetchClinicPlaylistsFailed());
  else yield* refresh(clinics, payload);
}

function dropFetches(): void {
  forgetPlaylistChanges();
  for (const { fetches, question } of [personal, clinics]) {
    fetches.cancel();
    question.stop();
  }
}

/** Fetches the playlists of the user and of the clinic. */
export function* playlistsSaga(): SagaIterator<void> {
  yield takeEvery(fetchPersonalPlaylists, safely(refreshPersonalPlaylists));
  yield takeEvery(fetchClinicPlaylists, safely(refreshClinicPlaylists));
  yield takeEvery(signOut, dropFetches);
}
