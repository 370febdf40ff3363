import { isManagedConfigTrue } from "./managedAppConfig";
import { useManagedConfig } from "./useManagedConfig";

/** Whether this device allows single sign-on only; undefined until that has been read. */
export function useForcedSso(): boolean | undefined {
  const config = useManagedConfig();
  return config && isManagedConfigTrue(config.forceSSO);
}
