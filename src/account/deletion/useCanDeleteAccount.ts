import { useAppSelector } from "#/state/storeAccess";
import { selectUserInfo } from "#/organization/accountSection";
import { getUserRoles, isOnlyAppUser } from "#/organization/accountRoles";
import { useLoadedOnFocus } from "#/services/useLoaded";

async function readRoles() {
  const roles = await getUserRoles().catch(() => []);
  return { ok: true, value: roles.length > 0 && isOnlyAppUser(roles) } as const;
}

/**
 * Users with further roles, such as administrators, can't delete their account in the app. Undefined until the
 * roles are read, which happens at each focus.
 */
export function useCanDeleteAccount(): boolean | undefined {
  const user = useAppSelector(selectUserInfo);
  const isAllowed = useLoadedOnFocus(user?.id, readRoles).value;
  return isAllowed && !!user?.email && user.isClinicAccount === false;
}
