import { call, takeEvery } from "redux-saga/effects";
import { tellOfEndedSession } from "#/account/session/useSharedSession";
import { endStoredSession } from "#/services/authTokenHandler";
import { signOut } from "#/state/signOut";
import { safely } from "#/state/worker";

/** Removes the stored credentials on sign-out, and tells the backend. */
export function* asyncStorageSaga() {
  yield takeEvery(
    signOut,
    safely(function* cleanUpAfterSignOut() {
      yield call(endStoredSession);
      yield call(tellOfEndedSession);
    }),
  );
}
