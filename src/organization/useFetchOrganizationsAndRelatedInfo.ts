import { useCallback, useRef } from "react";
import { getStore } from "#/state/storeHandle";
import { getAuthTokenFromStorage } from "#/services/authTokenHandler";
import { isFetchingOrganizations } from "./accountSaga";
import {
  fetchOrganizationsRequested,
  selectAvailableClinics,
  selectAvailableOrganizations,
} from "./accountSection";

const SOURCE = "hook/useFetchOrganizationsAndRelatedInfo";

const fetchAndWait = () =>
  new Promise<void>((resolve) => {
    const source = `${SOURCE}/awaited`;
    getStore().dispatch(fetchOrganizationsRequested({ source, onComplete: resolve }));
  });

/**
 * Gives the way to fetch organizations and clinics and to wait for the end of it, whatever its outcome.
 * Without force, the first call of a view is content with what is stored and fetches behind it.
 */
export function useFetchOrganizationsAndRelatedInfo(): (force?: boolean) => Promise<void> {
  const wasCalled = useRef(false);
  return useCallback(async (force = false) => {
    if (!(await getAuthTokenFromStorage())) return;
    const isFirstCall = !wasCalled.current;
    wasCalled.current = true;
    const state = getStore().getState();
    const hasPlaces =
      selectAvailableOrganizations(state).length > 0 || selectAvailableClinics(state).length > 0;
    if (isFirstCall && !force && hasPlaces) {
      const source = `${SOURCE}/persistedFastPath`;
      getStore().dispatch(fetchOrganizationsRequested({ source }));
      return;
    }
    await fetchAndWait();
  }, []);
}

/** For use after a change on the backend: a fetch that was already running may not show it yet. */
export async function fetchOrganizationsAfterChange(): Promise<void> {
  const mayBeOutdated = isFetchingOrganizations();
  await fetchAndWait();
  if (mayBeOutdated) await fetchAndWait();
}
