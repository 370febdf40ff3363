import type { PayloadAction } from "@reduxjs/toolkit";
import { buffers, eventChannel, type SagaIterator } from "redux-saga";
import { put, select, take, takeEvery } from "redux-saga/effects";
import { otherTabs } from "#/platform/otherTabs";
import { ownerSignedOut } from "#/session_log/sessionLoggingSection";
import { signOut } from "#/state/signOut";
import { safely } from "#/state/worker";
import { stateRestored } from "./savedState/earlyActions";
import type { RootState } from "./store";

/** A change of the session log in one tab, on its way to the others. */
interface LogChange extends PayloadAction<unknown> {
  ownerId: string | undefined;
  isFromOtherTab: true;
}

const isLogChange = (message: unknown): message is LogChange =>
  typeof message === "object" &&
  message !== null &&
  "type" in message &&
  String(message.type).startsWith("sessionLogging/");

const selectOwnerId = (state: RootState) => state.sessionLogging.ownerId;

/**
 * The tabs of a browser write one session log. Each makes every change of it, so that none saves a day without what
 * was said in another, or shows what was deleted there.
 */
export function* sharedLogSaga(): SagaIterator<void> {
  const changes = eventChannel<LogChange>(
    (emit) =>
      otherTabs.subscribe((message) => {
        if (isLogChange(message)) emit(message);
      }),
    buffers.expanding(),
  );
  yield takeEvery(
    (action: unknown) => isLogChange(action) && !action.isFromOtherTab,
    safely(function* tellOtherTabs({ type, payload }: PayloadAction<unknown>) {
      const ownerId: string | undefined = yield select(selectOwnerId);
      otherTabs.tell({ type, payload, ownerId, isFromOtherTab: true } satisfies LogChange);
    }),
  );
  yield takeEvery(
    signOut,
    safely(function* tellOfSignOut() {
      const ownerId: string | undefined = yield select(selectOwnerId);
      const change = { ...ownerSignedOut(), ownerId, isFromOtherTab: true } satisfies LogChange;
      otherTabs.tell(change);
    }),
  );
  // What comes earlier would be lost under the saved log.
  yield take(stateRestored);
  yield takeEvery(
    changes,
    safely(function* followOtherTab(change: LogChange) {
      if (change.ownerId === (yield select(selectOwnerId))) yield put(change);
    }),
  );
}
