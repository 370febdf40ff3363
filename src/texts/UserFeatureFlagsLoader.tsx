import { createAction } from "@reduxjs/toolkit";
import { type ReactNode, useEffect } from "react";
import { runBesideStartup } from "#/state/startupCompletion";
import { useAppDispatch, useAppSelector } from "#/state/storeAccess";
import { appState } from "#/platform/appState";

// Handled by the account's saga, which this lower floor can't import.
const fetchUserFeatureFlags = createAction("account/fetchUserFeatureFlags");

const FOREGROUND_DELAY_MS = 500;

/**
 * Fetches the user's own feature flags at the start, for each organization, and on return to the app. Until then, and
 * without a network, the last ones apply. A sign-out removes them.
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
