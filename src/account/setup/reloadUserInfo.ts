import { getStore } from "#/state/storeHandle";
import { fetchUserInfo } from "#/account/session/fetchUserInfo";
import { selectUserInfo, setUserInfo } from "#/organization/accountSection";
import type { UserInfo } from "#/services/records";

/** True when the record was fetched, fits and is stored. It never reaches the session of another user. */
export async function reloadUserInfo(
  isExpected: (userInfo: UserInfo) => boolean = () => true,
): Promise<boolean> {
  const userInfo = await fetchUserInfo();
  const { getState, dispatch } = getStore();
  if (!userInfo || userInfo.id !== selectUserInfo(getState())?.id || !isExpected(userInfo))
    return false;
  dispatch(setUserInfo(userInfo));
  return true;
}
