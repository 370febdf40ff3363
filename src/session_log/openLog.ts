import { selectCurrentOrganization } from "#/organization/accountSection";
import { rememberUser } from "#/organization/rememberUser";
import { getStore } from "#/state/storeHandle";
import { logTranslation, type SessionLogTranslation } from "./logTranslation";

const getOrganizationId = () => selectCurrentOrganization(getStore().getState())?.id;

/**
 * The log of who is there now, for what takes a while after it was said. Once somebody else has come, or the user
 * works for another organization, nothing more gets in.
 */
export function openLog(): (translation: SessionLogTranslation) => void {
  const isSameUser = rememberUser();
  const organizationId = getOrganizationId();
  return (translation) => {
    // Becoming known is no change.
    const isSamePlace = organizationId === undefined || organizationId === getOrganizationId();
    if (isSameUser() && isSamePlace) getStore().dispatch(logTranslation(translation));
  };
}
