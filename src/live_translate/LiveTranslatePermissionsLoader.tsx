import { useEffect, type ReactNode } from "react";
import { useAppDispatch, useAppSelector } from "#/state/storeAccess";
import { getUserRoles, isLiveTranslator } from "#/organization/accountRoles";
import { selectCurrentOrganization, selectUserInfo } from "#/organization/accountSection";
import { setIsAllowedToUseLiveTranslate } from "./liveTranslateSection";

/** Works out whether the user may use live translation: by role, or through the organization. */
export function LiveTranslatePermissionsLoader({ children }: { children: ReactNode }) {
  const dispatch = useAppDispatch();
  const userInfo = useAppSelector(selectUserInfo);
  const organization = useAppSelector(selectCurrentOrganization);

  useEffect(() => {
    let isLatest = true;
    const isGranted = !!organization?.permissions?.includes("AccessLiveTranslate");
    getUserRoles()
      // Right after a sign-out the roles may still be stored.
      .then((roles) => !!userInfo && isLiveTranslator(roles))
      // Unreadable roles count as none.
      .catch(() => false)
      .then((hasRole) => {
        if (isLatest) dispatch(setIsAllowedToUseLiveTranslate(isGranted || hasRole));
      });
    return () => {
      isLatest = false;
    };
  }, [dispatch, userInfo, organization]);

  return children;
}
