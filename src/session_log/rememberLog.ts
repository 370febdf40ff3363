import { selectCurrentOrganization } from "#/organization/accountSection";
import { rememberUser } from "#/organization/rememberUser";
import { getStore } from "#/state/storeHandle";

export const getOrganizationId = () => selectCurrentOrganization(getStore().getState())?.id;

/**
 * Tells later whether what was said now still belongs into the log that is open then: not once somebody else has come,
 * or the user works for another organization. Becoming known is no change.
 */
export function rememberLog(): () => boolean {
  const isSameUser = rememberUser();
  const organizationId = getOrganizationId();
  return () =>
    isSameUser() && (organizationId === undefined || organizationId === getOrganizationId());
}
