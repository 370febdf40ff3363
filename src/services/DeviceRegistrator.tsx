import { type ReactNode, useEffect, useState } from "react";
import { untilStartupLimit } from "#/state/startupLimit";
import { setDeviceRegistered } from "#/state/settingsSection";
import { getStore } from "#/state/storeHandle";
import type { RootState } from "#/state/RootState";
import { ensureDeviceRegistered } from "#/services/deviceRegistration";

function register(): Promise<void> {
  const store = getStore();
  const { settings }: RootState = store.getState();
  return ensureDeviceRegistered({
    registeredId: settings.deviceRegistered,
    setRegisteredId: (id) => store.dispatch(setDeviceRegistered(id)),
  });
}

let registration: Promise<void> | undefined;

/** Can be called before the gate, so that the request runs while earlier gates wait. */
export function registerDevice(): Promise<void> {
  registration ??= register().catch(() => {
    // The next start tries again.
  });
  return registration;
}

/** Start-up gate: waits until the device is registered with the backend, or the registration has failed. */
export function DeviceRegistrator({ children }: { children: ReactNode }) {
  const [isOpen, setIsOpen] = useState(false);

  useEffect(() => {
    const open = () => setIsOpen(true);
    void Promise.race([registerDevice(), untilStartupLimit()]).then(open);
  }, []);

  return isOpen ? children : null;
}
