/*
 * Loads an organization's users through a key made of both ids and keeps a separate flag for
 * refreshing. Without an id or the right to manage, the key is undefined.
 */
import { useState } from "react";
import { useLoadedOnFocus } from "#/services/useLoaded";
import { fetchOrganizationUsers } from "./userManagementCalls";
import type { Id } from "#/services/records";

/** The organization's users, loaded whenever the screen gains focus or the place changes. */
export function useUserManagementUsers(
  organizationId: Id | undefined,
  clinicId: Id | undefined,
  canManage: boolean,
) {
  const isThere = canManage && organizationId !== undefined && clinicId !== undefined;
  const { value, failure, isLoading, reload } = useLoadedOnFocus(
    isThere ? `${organizationId} ${clinicId}` : undefined,
    () => fetchOrganizationUsers(organizationId ?? 0),
  );
  const [isRefreshing, setIsRefreshing] = useState(false);

  // Only a call with `true` shows as refreshing; a plain call reloads without that sign.
  const loadUsers = async (refresh = false): Promise<void> => {
    setIsRefreshing(refresh);
    await reload();
    setIsRefreshing(false);
  };
  // An earlier failure stays hidden while a new attempt is running.
  return { users: value, isRefreshing, loadFailed: !!failure && !isLoading, loadUsers };
}
