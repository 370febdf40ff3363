import { fetchUserInfo } from "#/account/session/fetchUserInfo";
import { getStore } from "#/state/storeHandle";
import { ApiEndpoints } from "#/services/apiEndpoints";
import { AuthTokenHandler } from "#/services/authTokenHandler";
import { callLmrApi, Methods } from "#/services/backendClient";
import type { UserInfo } from "#/services/records";
import { selectUserInfo, setUserInfo } from "./accountSection";
import { fetchOrganizationsAfterChange } from "./fetchOrganizations";

/** The rights stand in the token, so it is renewed whenever the memberships have changed. */
async function renewMemberships(): Promise<void> {
  if (!(await AuthTokenHandler.refreshToken())) throw new Error("The token was not renewed");
  await fetchOrganizationsAfterChange();
}

/** Makes every pending invitation a membership. Fails when one is still pending afterwards. */
export async function acceptInvitations(
  userId: UserInfo["id"],
  { renewFirst }: { renewFirst: boolean },
): Promise<void> {
  const getUser = () => {
    const user = selectUserInfo(getStore().getState());
    if (user?.id !== userId) throw new Error("The user has signed out");
    return user;
  };
  if (renewFirst) await renewMemberships();
  if (getUser().hasPendingInvite) {
    const response = await callLmrApi(ApiEndpoints.acceptUserInvites(), { method: Methods.POST });
    if (!response.ok)
      throw new Error(`Accepting invitations failed with status ${response.status}`);
  }
  getUser();
  await renewMemberships();
  const user = await fetchUserInfo();
  getUser();
  if (!user) throw new Error("The user record was not read");
  getStore().dispatch(setUserInfo(user));
  if (user.hasPendingInvite) throw new Error("Invitations are still pending");
}
