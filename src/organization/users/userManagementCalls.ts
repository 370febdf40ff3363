/*
 * Reads an organization's users from the backend and changes who belongs to a clinic. The changes
 * share one helper that ignores the content of the response, so a caller who wants to see the new
 * state has to load the users again.
 */
import { checkList, readNothing, readRecord } from "#/services/answerReaders";
import { ApiEndpoints } from "#/services/apiEndpoints";
import { type Answer, askBackend } from "#/services/askBackend";
import type { Method } from "#/services/backendRequest";
import { EnvironmentConfig } from "#/services/environment";
import { readManagedUser } from "#/organization/accountRecords";
import type { Id, ManagedUser } from "#/services/records";

export const fetchOrganizationUsers = (organizationId: Id): Promise<Answer<ManagedUser[]>> =>
  askBackend(ApiEndpoints.organizationUsers(organizationId), async (response) => {
    // A response without `users` counts as an empty list, not as an error.
    const { users } = await readRecord<{ users?: unknown }>()(response);
    return checkList(users ?? [], readManagedUser);
  });

const change = (address: string, method: Method, data?: object): Promise<Answer<void>> =>
  askBackend(address, readNothing, { method, data });

/**
 * Spaces around a typed address are cut off. The role is fixed: this call can't invite anybody
 * with another one.
 */
export const inviteAppUserToClinic = (clinicId: Id, email: string): Promise<Answer<void>> =>
  change(ApiEndpoints.invite(), "POST", {
    clinicId,
    email: email.trim(),
    clinicUserRole: "AppUser",
  });

export const removeUserFromClinic = (clinicId: Id, userId: string): Promise<Answer<void>> =>
  change(ApiEndpoints.clinicUser(clinicId, userId), "DELETE");

export const cancelUserInvitation = (invitationId: string): Promise<Answer<void>> =>
  change(ApiEndpoints.invite(invitationId), "DELETE");

/**
 * Drops all slashes at the end first, so "portal//" gives "portal/register" and not
 * "portal///register".
 */
export const getRegistrationAddress = (portalAddress: string): string =>
  `${portalAddress.replace(/\/+$/, "")}/register`;

export const resendUserInvitation = (invitationId: string): Promise<Answer<void>> =>
  change(ApiEndpoints.resendInvite(invitationId), "POST", {
    callbackUri: getRegistrationAddress(EnvironmentConfig.ADMIN_PORTAL_URL),
  });
