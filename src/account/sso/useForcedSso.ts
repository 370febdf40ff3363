import { useLoaded } from "#/services/useLoaded";
import { getManagedAppConfig, isManagedConfigTrue } from "./managedAppConfig";

async function readDevice() {
  const { forceSSO } = await getManagedAppConfig();
  return { ok: true, value: isManagedConfigTrue(forceSSO) } as const;
}

/** Whether this device allows single sign-on only; undefined until that has been read. */
export const useForcedSso = (): boolean | undefined => useLoaded("device", readDevice).value;
