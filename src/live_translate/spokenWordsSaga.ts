import { all, call, put, select, takeEvery } from "redux-saga/effects";
import { files } from "#/platform/files";
import { keptSounds } from "#/platform/keptSounds";
import { tabMemory } from "#/platform/tabMemory";
import { keepInTab, recallFromTab } from "#/state/keptInTab";
import { safely } from "#/state/worker";
import { beginTurn, changeTurn, dropTurn, recallTurns, selectTurns } from "./liveTranslateSection";
import { recordingsFolder } from "./microphone/recordingStorage";
import type { SpokenTurn } from "./turns/SpokenTurn";

const KEY = "turns";

/** What was said and spoken is there after a reload, and gone with the user who signs out. */
export function* spokenWordsSaga() {
  yield takeEvery(
    [beginTurn.type, changeTurn.type, dropTurn.type],
    safely(function* keepTurns() {
      const turns: readonly SpokenTurn[] = yield select(selectTurns);
      yield call(keepInTab, KEY, turns);
    }),
  );
  yield takeEvery(
    "auth/loginSuccess",
    safely(function* recallSpokenTurns() {
      const kept: SpokenTurn[] | undefined = yield call(recallFromTab<SpokenTurn[]>, KEY);
      // What an older version of the app kept there was no list.
      if (Array.isArray(kept)) yield put(recallTurns(kept));
    }),
  );
  yield takeEvery(
    "auth/signOut",
    safely(function* forgetSpokenWords() {
      tabMemory.clear();
      yield all([call(keptSounds.clear), call(files.remove, recordingsFolder)]);
    }),
  );
}
