import { useEffect } from "react";
import {
  getManagedAppConfig,
  getManagedConfigString,
  isManagedConfigTrue,
} from "#/account/sso/managedAppConfig";
import {
  discoverOrganizationSsoByDomain,
  normalizeManagedSsoDomain,
} from "#/account/sso/organizationSso";
import type { OrganizationSsoConfig } from "#/services/records";
import { tryUntilDone } from "#/services/tryUntilDone";
import { useLoaded } from "#/services/useLoaded";

export interface ManagedSso {
  isForced: boolean;
  domain?: string;
  config?: OrganizationSsoConfig;
}

async function readDevice() {
  const { forceSSO, ssoDomain } = await getManagedAppConfig();
  const isForced = isManagedConfigTrue(forceSSO);
  const domain = normalizeManagedSsoDomain(getManagedConfigString(ssoDomain));
  return { ok: true, value: { isForced, domain } } as const;
}

/** What the device's management says about signing in, with the organization's own way; undefined until known. */
export function useManagedSso(): ManagedSso | undefined {
  const device = useLoaded("device", readDevice).value;
  const domain = device?.isForced ? device.domain : undefined;
  const { value, failure, isLoading, reload } = useLoaded(domain, () =>
    discoverOrganizationSsoByDomain(domain ?? ""),
  );
  // Meanwhile the long way in is offered.
  useEffect(() => (failure ? tryUntilDone(reload) : undefined), [failure, reload]);
  if (!device || (isLoading && !failure)) return undefined;
  return { ...device, config: value };
}
