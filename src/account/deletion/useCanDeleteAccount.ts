import { useAppSelector } from "#/state/storeAccess";
import { selectUserInfo } from "#/organization/accountSection";
import { getUserRoles, isOnlyAppUser } from "#/organization/accountRoles";
import { useLoadedOnFocus } from "#/services/useLoaded";

async function readRoles() {
  const roles = await getUserRoles().catch(() => []);
  return { ok: true, value: roles.length > 0 && isOnlyAppUser(roles) } as const;
}

/**
 * Whoever has rights beyond using the app can't delete their account here. The roles are read at each focus; before
 * that nothing is known.
 */
export function useCanDeleteAccount(): boolean | undefined {
  const user = useAppSelector(selectUserInfo);
  const isAllowed = useLoadedOnFocus(user?.id, readRoles).value;
  return isAllowed && !!user?.email && user.isClinicAccount === false;
}
