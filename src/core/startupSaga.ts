import { call, put, takeLeading } from "redux-saga/effects";
import { fetchAndActivateRemoteConfig } from "#/services/remoteConfig";
import { postAuthRefreshRequested, startupWarmupRequested } from "./state/startupActions";
import { safely } from "./state/worker";

const source = "startup/postAuthRefresh";

function* warmUp() {
  try {
    yield call(fetchAndActivateRemoteConfig);
  } catch {
    // The values in force stay.
  }
}

function* refreshAfterSignIn() {
  yield put({ type: "account/fetchOrganizationsRequested", payload: { source } });
  yield put({ type: "account/fetchUserInfoRequested", payload: { source } });
}

export function* startupSaga() {
  yield takeLeading(startupWarmupRequested.type, safely(warmUp));
  yield takeLeading(postAuthRefreshRequested.type, safely(refreshAfterSignIn));
}
