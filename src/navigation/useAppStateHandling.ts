import { useEffect } from "react";
import { selectIsSignedIn } from "#/account/authSection";
import { clearConsentSensitiveWarnings } from "#/state/settingsSection";
import { getStore } from "#/state/storeHandle";
import { fetchOrganizations } from "#/organization/fetchOrganizations";
import { appState } from "#/platform/appState";
import { fetchAndActivateRemoteConfig } from "#/services/remoteConfig";
import { amplitudeLogger } from "#/services/telemetry/amplitudeLogger";

/** Often the app is only open for a moment, such as when the device is unlocked. Then no request is sent. */
const REFETCH_DELAY_MS = 500;

export function useAppStateHandling(): void {
  useEffect(() => {
    const { dispatch, getState } = getStore();
    let last = appState.current();
    let refetch: ReturnType<typeof setTimeout> | undefined;

    const unsubscribe = appState.subscribe((next) => {
      if (last !== "active" && next === "active") {
        dispatch(clearConsentSensitiveWarnings());
        if (selectIsSignedIn(getState())) {
          clearTimeout(refetch);
          refetch = setTimeout(() => void fetchOrganizations(), REFETCH_DELAY_MS);
        }
      }
      if (next === last) return;
      last = next;
      amplitudeLogger.logAppState({ appState: next });
      fetchAndActivateRemoteConfig().catch(() => {
        // The current values stay.
      });
    });
    return () => {
      unsubscribe();
      clearTimeout(refetch);
    };
  }, []);
}
