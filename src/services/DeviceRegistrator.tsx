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
    void Promise.race([registerDevice(), untilStartupLimit()]).then(open);
  }, []);

  return isOpen ? children : null;
}
