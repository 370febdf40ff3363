import { all, call, put, select, takeEvery } from "redux-saga/effects";
import type { RootState } from "#/core/store";
import { files } from "#/platform/files";
import { keptSounds } from "#/platform/keptSounds";
import { tabMemory } from "#/platform/tabMemory";
import { keepInTab, recallFromTab } from "#/state/keptInTab";
import { safely } from "#/state/worker";
import {
  selectReplyTextToLiveTranslate,
  selectTextToLiveTranslate,
  setReplyTextToLiveTranslate,
  setTextToLiveTranslate,
} from "./liveTranslateSection";
import { recordingsFolder } from "./microphone/recordingStorage";

interface Turns {
  text: string;
  reply: string;
}

/** What was said and spoken is there after a reload, and gone with the user who signs out. */
export function* spokenWordsSaga() {
  yield takeEvery(
    [setTextToLiveTranslate.type, setReplyTextToLiveTranslate.type],
    safely(function* keepTurns() {
      const state: RootState = yield select();
      const text = selectTextToLiveTranslate(state);
      const reply = selectReplyTextToLiveTranslate(state);
      yield call(keepInTab, "turns", { text, reply } satisfies Turns);
    }),
  );
  yield takeEvery(
    "auth/loginSuccess",
    safely(function* recallTurns() {
      const kept: Turns | undefined = yield call(recallFromTab<Turns>, "turns");
      if (!kept) return;
      yield put(setTextToLiveTranslate(kept.text));
      yield put(setReplyTextToLiveTranslate(kept.reply));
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
