/*
 * Follows which organization and user the queued translations belong to, by comparing the
 * remembered pair of ids with the current one after each sign-out or change of either.
 */
import { select, takeEvery } from "redux-saga/effects";
import type { RootState } from "#/core/store";
import {
  selectCurrentOrganization,
  selectUserInfo,
  setOrganization,
  setUserInfo,
} from "#/organization/accountSection";
import { signOut } from "#/state/signOut";
import { safely } from "#/state/worker";
import { clearPendingLogs } from "./pendingLogs";

const selectOwner = (state: RootState) => [
  selectCurrentOrganization(state)?.id,
  selectUserInfo(state)?.id,
];
type Owner = ReturnType<typeof selectOwner>;

/** What one user said in one organization never gets into the log of another. */
export function* pendingLogsSaga() {
  let known: Owner = yield select(selectOwner);
  yield takeEvery(
    [signOut.type, setOrganization.type, setUserInfo.type],
    safely(function* emptyForOthers({ type }: { type: string }) {
      // The reducers have run by now, so this is the new owner. Going from no organization to "a"
      // is no change, but going from "a" to "b" or to none is.
      const owner: Owner = yield select(selectOwner);
      // Becoming known is no change.
      const isOther = known.some((id, index) => id !== undefined && id !== owner[index]);
      if (isOther || type === signOut.type) clearPendingLogs();
      known = owner;
    }),
  );
}
