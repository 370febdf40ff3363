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

/** Browser tabs share one session. When the user signs out in one tab, the others stop showing their data, too. */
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
      // This tab has stored the new session itself.
      if (!isCurrent || now === before || (now && isStoredHere(now))) return;
      // Another user has signed in. Signing out here would end that session, so this tab restarts with it.
      if (now) restart();
      else if (isSignedIn) signOutAndClearData();
    };
    const unsubscribes = [
      // Sleeping tabs can miss the message.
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
