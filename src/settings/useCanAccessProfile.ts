import { selectIsSignedIn } from "#/account/authSection";
import { useAppSelector } from "#/state/storeAccess";
import type { RootState } from "#/state/RootState";
import {
  selectAvailableClinics,
  selectCurrentOrganization,
  selectUserInfo,
} from "#/organization/accountSection";

/** A clinic's shared account has a profile only if there is something to choose in it. */
function selectCanAccessProfile(state: RootState): boolean {
  if (!selectIsSignedIn(state)) return false;
  const user = selectUserInfo(state);
  if (user && !user.isClinicAccount) return true;
  const organization = selectCurrentOrganization(state);
  if (organization?.type !== "Team") return true;
  const clinics = selectAvailableClinics(state);
  return clinics.filter(({ organizationId }) => organizationId === organization.id).length > 1;
}

export const useCanAccessProfile = () => useAppSelector(selectCanAccessProfile);
