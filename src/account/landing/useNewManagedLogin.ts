import { useEffect, useState } from "react";
import { decideLateLogin } from "#/account/session/startupLogin";
import { getManagedLogin } from "#/account/sso/managedLogin";
import { useManagedConfig } from "#/account/sso/useManagedConfig";

/** Signs in when the device's management sets a login while the landing screen is shown. */
export function useNewManagedLogin(): void {
  const config = useManagedConfig();
  const login = config && JSON.stringify(getManagedLogin(config) ?? null);
  const [known, setKnown] = useState<string>();
  if (known === undefined && login !== undefined) setKnown(login);
  useEffect(() => {
    if (login !== undefined && login !== "null" && login !== known) decideLateLogin();
  }, [config, login, known]);
}
