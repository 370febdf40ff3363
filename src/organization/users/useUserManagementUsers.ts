import { useFocusEffect } from "@react-navigation/native";
import { useCallback, useRef, useState } from "react";
import { createLatestOnly } from "#/state/latestOnly";
import type { ManagedUser } from "#/services/records";
import { fetchOrganizationUsers } from "./userManagementCalls";

interface UsersList {
  /** Null until something has been received. */
  users: ManagedUser[] | null;
  isRefreshing: boolean;
  loadFailed: boolean;
}

const nothingYet: UsersList = { users: null, isRefreshing: false, loadFailed: false };

/** The organization's users, loaded whenever the screen gains focus or the place changes. */
export function useUserManagementUsers(
  organizationId: number | undefined,
  clinicId: number | undefined,
  canManage: boolean,
) {
  const place = canManage ? `${organizationId} ${clinicId}` : "";
  const [list, setList] = useState({ place, ...nothingYet });
  const loads = useRef(createLatestOnly());
  const hasFocus = useRef(false);

  const loadUsers = useCallback(
    async (refresh = false): Promise<void> => {
      if (organizationId === undefined || clinicId === undefined || !canManage || !hasFocus.current)
        return;
      const isLatest = loads.current.begin();
      const update = (change: Partial<UsersList>) =>
        setList((now) => ({ ...(now.place === place ? now : nothingYet), ...change, place }));
      update({ isRefreshing: refresh, loadFailed: false });
      const loaded = await fetchOrganizationUsers(organizationId).then(
        ({ users = [] }) => ({ users }),
        () => ({ loadFailed: true }),
      );
      if (isLatest()) update({ ...loaded, isRefreshing: false });
    },
    [organizationId, clinicId, canManage, place],
  );

  useFocusEffect(
    useCallback(() => {
      const runs = loads.current;
      hasFocus.current = true;
      void loadUsers();
      return () => {
        hasFocus.current = false;
        runs.cancel();
      };
    }, [loadUsers]),
  );

  const { users, isRefreshing, loadFailed } = list.place === place ? list : nothingYet;
  return { users, isRefreshing, loadFailed, loadUsers };
}
