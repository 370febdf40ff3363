import { useAppSelector } from "#/state/storeAccess";
import type { RootState } from "#/state/RootState";
import {
  selectAvailableClinics,
  selectAvailableOrganizations,
  selectUserInfo,
} from "#/organization/accountSection";
import { shouldCollectProfileOrganization } from "./profileRules";

function selectNeedsOrganization(state: RootState): boolean {
  const user = selectUserInfo(state);
  const organizations = selectAvailableOrganizations(state);
  return (
    !!user && shouldCollectProfileOrganization(user, organizations, selectAvailableClinics(state))
  );
}

/** Whether a complete profile includes an organization. */
export const useNeedsOrganization = () => useAppSelector(selectNeedsOrganization);
