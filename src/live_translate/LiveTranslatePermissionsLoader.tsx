import { useLayoutEffect, type ReactNode } from "react";
import { useAppDispatch, useAppSelector } from "#/state/storeAccess";
import { getUserRoles, isLiveTranslator } from "#/organization/accountRoles";
import { selectCurrentOrganization, selectUserInfo } from "#/organization/accountSection";
import { setIsAllowedToUseLiveTranslate } from "./liveTranslateSection";

/** Works out whether the user may use live translation: by role, or through the organization. */
export function LiveTranslatePermissionsLoader({ children }: { children: ReactNode }) {
  const dispatch = useAppDispatch();
  const userInfo = useAppSelector(selectUserInfo);
  const organization = useAppSelector(selectCurrentOrganization);

  // Runs before the first paint. Otherwise the first screen's layout would jump a moment later.
  useLayoutEffect(() => {
    if (organization?.permissions?.includes("AccessLiveTranslate")) {
      dispatch(setIsAllowedToUseLiveTranslate(true));
      return;
    }
    let isLatest = true;
    getUserRoles()
      // Right after a sign-out the roles may still be stored.
      .then((roles) => !!userInfo && isLiveTranslator(roles))
      // Unreadable roles count as none.
      .catch(() => false)
      .then((hasRole) => {
        if (isLatest) dispatch(setIsAllowedToUseLiveTranslate(hasRole));
      });
    return () => {
      isLatest = false;
    };
  }, [dispatch, userInfo, organization]);

  return children;
}
