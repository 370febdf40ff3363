import { getStore } from "#/state/storeHandle";
import { fetchUserInfo } from "#/account/session/fetchUserInfo";
import { selectUserInfo, setUserInfo } from "#/organization/accountSection";
import type { UserInfo } from "#/services/records";

/** Fetches and stores the signed-in user's record. True if that worked and the record is as expected. */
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
