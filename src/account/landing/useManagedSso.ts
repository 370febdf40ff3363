import { useEffect, useState } from "react";
import {
  getManagedAppConfig,
  getManagedConfigString,
  isManagedConfigTrue,
} from "#/account/sso/managedAppConfig";
import {
  discoverOrganizationSsoByDomain,
  isOrganizationSsoConfigComplete,
  normalizeManagedSsoDomain,
} from "#/account/sso/organizationSso";
import type { OrganizationSsoConfig } from "#/services/records";

export interface ManagedSso {
  isForced: boolean;
  domain?: string;
  config?: OrganizationSsoConfig;
}

/** What the device's management says about signing in, with the organization's own way; undefined until known. */
export function useManagedSso(): ManagedSso | undefined {
  const [managed, setManaged] = useState<ManagedSso>();
  useEffect(() => {
    let isHere = true;
    void readManagedSso().then((found) => {
      if (isHere) setManaged(found);
    });
    return () => {
      isHere = false;
    };
  }, []);
  return managed;
}

async function readManagedSso(): Promise<ManagedSso> {
  const { forceSSO, ssoDomain } = await getManagedAppConfig();
  const isForced = isManagedConfigTrue(forceSSO);
  const domain = normalizeManagedSsoDomain(getManagedConfigString(ssoDomain));
  if (!isForced || !domain) return { isForced, domain };
  const config = await discoverOrganizationSsoByDomain(domain).catch(() => undefined);
  return {
    isForced,
    domain,
    config: isOrganizationSsoConfigComplete(config) ? config : undefined,
  };
}
