import { type ReactNode, useEffect, useState } from "react";
import { setDeviceRegistered } from "#/state/settingsSection";
import { getStore } from "#/state/storeHandle";
import type { RootState } from "#/core/store";
import { getRefreshTokenFromStorage } from "#/services/authTokenHandler";
import { ensureDeviceRegistered } from "#/services/deviceRegistration";

/** A server that takes the request and never answers must not keep the app from opening. */
const LONGEST_WAIT_MS = 10_000;

function register(): Promise<void> {
  const store = getStore();
  const { settings, entities }: RootState = store.getState();
  return ensureDeviceRegistered({
    registeredId: settings.deviceRegistered,
    // Signed out, the list is empty whatever the backend holds.
    mayHoldPlaylists: async () =>
      !!entities.playlists.devicePlaylists?.length || (await getRefreshTokenFromStorage()) === null,
    setRegisteredId: (id) => store.dispatch(setDeviceRegistered(id)),
  });
}

let registration: Promise<void> | undefined;

/** Can be called ahead of the gate, so that the question goes out while earlier steps are under way. */
export function registerDevice(): Promise<void> {
  registration ??= register().catch(() => {
    // The next start tries again.
  });
  return registration;
}

/** Holds the start back until the backend knows the device, or it is clear that it won't now. */
export function DeviceRegistrator({ children }: { children: ReactNode }) {
  const [isOpen, setIsOpen] = useState(false);

  useEffect(() => {
    const open = () => setIsOpen(true);
    const timer = setTimeout(open, LONGEST_WAIT_MS);
    void registerDevice().then(() => {
      clearTimeout(timer);
      open();
    });
    return () => clearTimeout(timer);
  }, []);

  return isOpen ? children : null;
}
