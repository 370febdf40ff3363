import { useFocusEffect } from "@react-navigation/native";
import { useCallback, useState } from "react";
import { useAppSelector } from "#/state/storeAccess";
import { selectUserInfo } from "#/organization/accountSection";
import { getUserRoles, isOnlyAppUser } from "#/organization/accountRoles";

/** Whoever has rights beyond using the app can't delete their account here. The roles are read at each focus. */
export function useCanDeleteAccount(): boolean {
  const user = useAppSelector(selectUserInfo);
  const userId = user?.id;
  const [allowedId, setAllowedId] = useState<string>();

  useFocusEffect(
    useCallback(() => {
      if (!userId) return;
      let isCurrent = true;
      getUserRoles().then(
        (roles) => {
          if (isCurrent && roles.length > 0 && isOnlyAppUser(roles)) setAllowedId(userId);
        },
        () => {},
      );
      return () => {
        isCurrent = false;
        setAllowedId(undefined);
      };
    }, [userId]),
  );

  return !!userId && allowedId === userId && !!user?.email && user.isClinicAccount === false;
}
