import { selectCurrentOrganization } from "#/organization/accountSection";
import { rememberUser } from "#/organization/rememberUser";
import { getStore } from "#/state/storeHandle";

export const getOrganizationId = () => selectCurrentOrganization(getStore().getState())?.id;

/**
 * Gives a function that tells later whether the user and the organization are still the same. An organization that only
 * becomes known is no change.
 */
export function rememberLog(): () => boolean {
  const isSameUser = rememberUser();
  const organizationId = getOrganizationId();
  return () =>
    isSameUser() && (organizationId === undefined || organizationId === getOrganizationId());
}
