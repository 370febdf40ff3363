import { checkList, readRecord } from "#/services/answerReaders";
import { ApiEndpoints } from "#/services/apiEndpoints";
import { type Answer, askBackend } from "#/services/askBackend";
import { callLmrApi, Methods } from "#/services/backendClient";
import { EnvironmentConfig } from "#/services/environment";
import { readManagedUser } from "#/organization/accountRecords";
import type { ManagedUser } from "#/services/records";

async function send(
  label: string,
  address: string,
  options?: Parameters<typeof callLmrApi>[1],
): Promise<Response> {
  const response = await callLmrApi(address, options);
  if (!response.ok) throw new Error(`${label} failed with status ${response.status}`);
  return response;
}

export const fetchOrganizationUsers = (organizationId: number): Promise<Answer<ManagedUser[]>> =>
  askBackend(ApiEndpoints.organizationUsers(organizationId), async (response) => {
    const { users } = await readRecord<{ users?: unknown }>()(response);
    return checkList(users ?? [], readManagedUser);
  });

export async function inviteAppUserToClinic(clinicId: number, email: string): Promise<void> {
  await send("Inviting user", ApiEndpoints.invite(), {
    method: Methods.POST,
    data: { clinicId, email: email.trim(), clinicUserRole: "AppUser" },
  });
}

export async function removeUserFromClinic(clinicId: number, userId: string): Promise<void> {
  await send("Removing user", ApiEndpoints.clinicUser(clinicId, userId), {
    method: Methods.DELETE,
  });
}

export async function cancelUserInvitation(invitationId: string): Promise<void> {
  await send("Cancelling invitation", ApiEndpoints.invite(invitationId), {
    method: Methods.DELETE,
  });
}

export const getRegistrationAddress = (portalAddress: string): string =>
  `${portalAddress.replace(/\/+$/, "")}/register`;

export async function resendUserInvitation(invitationId: string): Promise<void> {
  await send("Resending invitation", ApiEndpoints.resendInvite(invitationId), {
    method: Methods.POST,
    data: { callbackUri: getRegistrationAddress(EnvironmentConfig.ADMIN_PORTAL_URL) },
  });
}
