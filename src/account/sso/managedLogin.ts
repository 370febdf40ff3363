import {
  getManagedConfigString,
  isManagedConfigTrue,
  type ManagedAppConfig,
} from "./managedAppConfig";

/** The credentials with which a managed device signs in by itself, unless it must use single sign-on. */
export function getManagedLogin({ forceSSO, loginUsername, loginPassword }: ManagedAppConfig) {
  if (isManagedConfigTrue(forceSSO)) return undefined;
  const username = getManagedConfigString(loginUsername)?.trim();
  const password = getManagedConfigString(loginPassword);
  return username && password ? { username, password } : undefined;
}
