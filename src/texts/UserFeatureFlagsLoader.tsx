import { createAction } from "@reduxjs/toolkit";
import { type ReactNode, useEffect } from "react";
import { runBesideStartup } from "#/state/startupCompletion";
import { useAppDispatch, useAppSelector } from "#/state/storeAccess";
import { appState } from "#/platform/appState";

// Answered by the account section, further up.
const fetchUserFeatureFlags = createAction("account/fetchUserFeatureFlags");

const FOREGROUND_DELAY_MS = 500;

/**
 * Keeps the user's own feature flags current: at start, for each organization, and on the way back to the app.
 * Those of the last time hold until then, also without a network; signing out forgets them.
 */
export function UserFeatureFlagsLoader({ children }: { children: ReactNode }) {
  const dispatch = useAppDispatch();
  const isSignedIn = useAppSelector((state) => state.auth.isSignedIn);
  const organizationId = useAppSelector((state) => state.account.organization?.id);

  useEffect(() => {
    if (isSignedIn) return runBesideStartup(() => dispatch(fetchUserFeatureFlags()));
  }, [dispatch, isSignedIn, organizationId]);

  useEffect(() => {
    let last = appState.current();
    let timer: ReturnType<typeof setTimeout> | undefined;
    const unsubscribe = appState.subscribe((state) => {
      if (state === "active" && last !== "active") {
        clearTimeout(timer);
        timer = setTimeout(() => dispatch(fetchUserFeatureFlags()), FOREGROUND_DELAY_MS);
      }
      last = state;
    });
    return () => {
      unsubscribe();
      clearTimeout(timer);
    };
  }, [dispatch]);

  return children;
}
