import { call, put, takeLeading } from "redux-saga/effects";
import { fetchOrganizationsRequested, fetchUserInfoRequested } from "#/organization/accountSection";
import { fetchAndActivateRemoteConfig } from "#/services/remoteConfig";
import { postAuthRefreshRequested, startupWarmupRequested } from "#/state/startupActions";
import { safely } from "#/state/worker";

const source = "startup/postAuthRefresh";

function* warmUp() {
  try {
    yield call(fetchAndActivateRemoteConfig);
  } catch {
    // The last fetched values stay in force.
  }
}

function* refreshAfterSignIn() {
  yield put(fetchOrganizationsRequested({ source }));
  yield put(fetchUserInfoRequested({ source }));
}

export function* startupSaga() {
  yield takeLeading(startupWarmupRequested.type, safely(warmUp));
  yield takeLeading(postAuthRefreshRequested.type, safely(refreshAfterSignIn));
}
