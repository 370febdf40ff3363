import { useEffect } from "react";
import { selectIsSignedIn, useSignOut } from "#/account/authSection";
import { useAppSelector } from "#/state/storeAccess";
import { appState } from "#/platform/appState";
import { restart } from "#/platform/restart";
import { isWebBuild } from "#/platform/target";
import { getRefreshTokenFromStorage } from "#/services/authTokenHandler";

/**
 * The tabs of a browser share one session. A tab that comes back into sight must not show the account of
 * somebody who has signed out in another one, perhaps to make room for the next user.
 */
export function useSharedSession(): void {
  const isSignedIn = useAppSelector(selectIsSignedIn);
  const { signOutAndClearData } = useSignOut();
  useEffect(() => {
    if (!isWebBuild || !isSignedIn) return;
    const own = getRefreshTokenFromStorage();
    let isCurrent = true;
    const unsubscribe = appState.subscribe(async (state) => {
      if (state !== "active") return;
      const [before, now] = [await own, await getRefreshTokenFromStorage()];
      if (!isCurrent || now === before) return;
      // Signing out here would end the next user's session too.
      if (now) restart();
      else signOutAndClearData();
    });
    return () => {
      isCurrent = false;
      unsubscribe();
    };
  }, [isSignedIn, signOutAndClearData]);
}
