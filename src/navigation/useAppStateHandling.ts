import { useEffect } from "react";
import { selectIsSignedIn } from "#/account/authSection";
import { clearConsentSensitiveWarnings } from "#/state/settingsSection";
import { getStore } from "#/state/storeHandle";
import { fetchOrganizations } from "#/organization/fetchOrganizations";
import { appState } from "#/platform/appState";
import { fetchAndActivateRemoteConfig } from "#/services/remoteConfig";
import { amplitudeLogger } from "#/services/telemetry/amplitudeLogger";

/** Coming back often means unlocking the device for a moment; the request waits for those who stay. */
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
        // The values in force stay.
      });
    });
    return () => {
      unsubscribe();
      clearTimeout(refetch);
    };
  }, []);
}
