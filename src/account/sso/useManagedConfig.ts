import { useEffect } from "react";
import { appState } from "#/platform/appState";
import { useLoaded } from "#/services/useLoaded";
import { getManagedAppConfig, type ManagedAppConfig } from "./managedAppConfig";

const readDevice = async () => ({ ok: true, value: await getManagedAppConfig() }) as const;

/** The settings of the device's management, read again on each return to the app. */
export function useManagedConfig(): ManagedAppConfig | undefined {
  const { value, reload } = useLoaded("device", readDevice);
  useEffect(() => appState.subscribe((state) => void (state === "active" && reload())), [reload]);
  return value;
}
