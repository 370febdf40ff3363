import { type ReactNode, useEffect, useState } from "react";
import { selectHasEnteredApp } from "#/state/settingsSection";
import { useAppSelector } from "#/state/storeAccess";
import { network } from "#/platform/network";
import { FirebaseCrashlyticsLogger } from "#/services/telemetry/FirebaseCrashlyticsLogger";
import { FirebaseServices } from "#/services/telemetry/FirebaseServices";

const DEFAULT_TIMEOUT_MS = 15_000;

const isNetworkKnown = () => network.current().isConnected !== null;

function readTimeout(): number {
  return (
    FirebaseServices.remoteConfig.getRemoteValue("connection_validation_timeout_ms").asNumber() ||
    DEFAULT_TIMEOUT_MS
  );
}

/** At the first start, waits until it is known whether there is a network. The app opens without one as well. */
export function ConnectionValidator({ children }: { children: ReactNode }) {
  const hasEnteredApp = useAppSelector(selectHasEnteredApp);
  const [isOpen, setIsOpen] = useState(isNetworkKnown);

  useEffect(() => {
    if (isOpen) return;
    const open = () => setIsOpen(true);
    const unsubscribe = network.subscribe(({ isConnected }) => {
      if (isConnected !== null) open();
    });
    const timer = setTimeout(() => {
      FirebaseCrashlyticsLogger.logConnectionValidationTimeout();
      open();
    }, readTimeout());
    return () => {
      unsubscribe();
      clearTimeout(timer);
    };
  }, [isOpen]);

  return isOpen || hasEnteredApp ? children : null;
}
