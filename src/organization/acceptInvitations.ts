import { fetchUserInfo } from "#/account/session/fetchUserInfo";
import { getStore } from "#/state/storeHandle";
import { ApiEndpoints } from "#/services/apiEndpoints";
import { AuthTokenHandler } from "#/services/authTokenHandler";
import { readNothing } from "#/services/answerReaders";
import { askBackend } from "#/services/askBackend";
import { Methods } from "#/services/backendClient";
import type { UserInfo } from "#/services/records";
import { selectUserInfo, setUserInfo } from "./accountSection";
import { fetchOrganizationsAfterChange } from "./fetchOrganizations";

/** The token holds the user's rights, so it is renewed after every change of the memberships. */
async function renewMemberships(): Promise<void> {
  if (!(await AuthTokenHandler.refreshToken())) throw new Error("The token was not renewed");
  await fetchOrganizationsAfterChange();
}

/** The backend has refused, so trying again wouldn't help. */
export class InvitationsRefused extends Error {}

/** Accepts all pending invitations. The user record may still call one pending for a while. */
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
    const answer = await askBackend(ApiEndpoints.acceptUserInvites(), readNothing, {
      method: Methods.POST,
    });
    if (!answer.ok && answer.why === "refused") throw new InvitationsRefused();
    if (!answer.ok) throw new Error(`Accepting invitations failed: ${answer.why}`);
  }
  getUser();
  await renewMemberships();
  const user = await fetchUserInfo();
  getUser();
  if (!user) throw new Error("The user record was not read");
  getStore().dispatch(setUserInfo(user));
}
