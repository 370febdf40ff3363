import { useEffect } from "react";
import { selectIsSignedIn, useSignOut } from "#/account/authSection";
import { useAppSelector } from "#/state/storeAccess";
import { appState } from "#/platform/appState";
import { otherTabs } from "#/platform/otherTabs";
import { restart } from "#/platform/restart";
import { isWebBuild } from "#/platform/target";
import { findRefreshToken, isStoredHere } from "#/services/authTokenHandler";

const sessionEnded = "session/ended";
export const tellOfEndedSession = (): void => otherTabs.tell(sessionEnded);

/**
 * The tabs of a browser share one session. None must show, or go on writing down, the account of somebody who has
 * signed out in another one, perhaps to make room for the next user.
 */
export function useSharedSession(): void {
  const isSignedIn = useAppSelector(selectIsSignedIn);
  const { signOutAndClearData } = useSignOut();
  useEffect(() => {
    if (!isWebBuild) return;
    let own = findRefreshToken();
    let isCurrent = true;
    const check = async () => {
      const [before, now] = [await own, await findRefreshToken()];
      if (before === undefined) own = Promise.resolve(now);
      if (before === undefined || now === undefined) return;
      // While somebody signs in here, what is stored is theirs already.
      if (!isCurrent || now === before || (now && isStoredHere(now))) return;
      // Signing out here would end the next user's session too. A tab without a user goes on with theirs.
      if (now) restart();
      else if (isSignedIn) signOutAndClearData();
    };
    const unsubscribes = [
      // A message can get lost while the browser has a tab asleep.
      appState.subscribe((state) => {
        if (state === "active") void check();
      }),
      otherTabs.subscribe((message) => {
        if (message === sessionEnded) void check();
      }),
    ];
    return () => {
      isCurrent = false;
      for (const unsubscribe of unsubscribes) unsubscribe();
    };
  }, [isSignedIn, signOutAndClearData]);
}
