/*
 * Listens for sign-outs as long as it runs, and answers each one by clearing the kept sounds and
 * removing the recordings folder side by side.
 */
import { all, call, takeEvery } from "redux-saga/effects";
import { files } from "#/platform/files";
import { keptSounds } from "#/platform/keptSounds";
import { safely } from "#/state/worker";
import { recordingsFolder } from "./microphone/recordingStorage";

/** Deletes recordings and generated speech at a sign-out. */
export function* spokenWordsSaga() {
  yield takeEvery(
    "auth/signOut",
    safely(function* forgetSpokenWords() {
      yield all([call(keptSounds.clear), call(files.remove, recordingsFolder)]);
    }),
  );
}
