import { all, call, takeEvery } from "redux-saga/effects";
import { files } from "#/platform/files";
import { keptSounds } from "#/platform/keptSounds";
import { safely } from "#/state/worker";
import { recordingsFolder } from "./microphone/recordingStorage";

/** What was said and spoken is gone with the user who signs out. */
export function* spokenWordsSaga() {
  yield takeEvery(
    "auth/signOut",
    safely(function* forgetSpokenWords() {
      yield all([call(keptSounds.clear), call(files.remove, recordingsFolder)]);
    }),
  );
}
