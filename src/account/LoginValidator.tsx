import { type ReactNode, useEffect, useRef, useState } from "react";
import { selectHasEnteredApp } from "#/state/settingsSection";
import { postAuthRefreshRequested } from "#/state/startupActions";
import {
  type Cancel,
  runAfterStartupCompletion,
  runAfterStartupCompletionInteractions,
} from "#/state/startupCompletion";
import { useAppDispatch } from "#/state/storeAccess";
import { getStore } from "#/state/storeHandle";
import { selectUserInfo } from "#/organization/accountSection";
import { useFetchOrganizationsAndRelatedInfo } from "#/organization/useFetchOrganizationsAndRelatedInfo";
import { AuthTokenHandler } from "#/services/authTokenHandler";
import { selectIsSignedIn, useSignOut } from "./authSection";
import { checkOnceOnline } from "./session/offlineSession";
import { decideStartupLogin } from "./session/startupLogin";
import { useHandleLoginResponse } from "./session/useHandleLoginResponse";
import { useLoginSuccess } from "./session/useLoginSuccess";
import { useSharedSession } from "./session/useSharedSession";

/** Holds the start back until it is known whether the user is signed in. */
export function LoginValidator({ children }: { children: ReactNode }) {
  const [isValidating, setIsValidating] = useState(true);
  const decide = useStartupLogin();
  const hasStarted = useRef(false);
  useSharedSession();

  useEffect(() => {
    if (hasStarted.current) return;
    hasStarted.current = true;
    const end = () => setIsValidating(false);
    // Whatever went wrong, the user must get somewhere.
    decide().then(end, end);
  }, [decide]);

  return isValidating ? null : children;
}

function useStartupLogin(): () => Promise<void> {
  const dispatch = useAppDispatch();
  const completeLogin = useLoginSuccess();
  const handleLoginResponse = useHandleLoginResponse();
  const fetchOrganizations = useFetchOrganizationsAndRelatedInfo();
  const { signOutAndClearData } = useSignOut();
  const later = useRef<Record<string, Cancel>>({});

  useEffect(() => {
    const scheduled = later.current;
    return () => {
      for (const cancel of Object.values(scheduled)) cancel();
    };
  }, []);

  return () => {
    const schedule = (name: string, start: () => Cancel) => {
      later.current[name]?.();
      later.current[name] = start();
    };
    const refreshAccountLater = () =>
      schedule("account", () =>
        runAfterStartupCompletion(() => void dispatch(postAuthRefreshRequested())),
      );
    return decideStartupLogin({
      hasEnteredApp: selectHasEnteredApp(getStore().getState()),
      getStoredUser: () => selectUserInfo(getStore().getState()),
      completeLogin,
      handleLoginResponse,
      fetchOrganizations,
      signOut: signOutAndClearData,
      refreshAccountLater,
      refreshTokenLater: () =>
        schedule("token", () =>
          runAfterStartupCompletionInteractions(() => {
            AuthTokenHandler.refreshToken().catch(() => false);
          }),
        ),
      checkSessionOnceOnline: () =>
        schedule("check", () =>
          checkOnceOnline({
            onConfirmed: async (userInfo) => {
              if (!selectIsSignedIn(getStore().getState()))
                await completeLogin("returning", { userInfo });
              refreshAccountLater();
            },
            onRefused: () => signOutAndClearData("verifyLoginError"),
          }),
        ),
    });
  };
}
