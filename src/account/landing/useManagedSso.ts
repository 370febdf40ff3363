/*
 * Turns the device's managed configuration into the sign-on rules for the landing screen, and
 * looks up the organization's settings by domain when sign-on is forced. A failed lookup is tried
 * again from an effect, and its config arrives with a later render.
 */
import { useEffect } from "react";
import { getManagedConfigString, isManagedConfigTrue } from "#/account/sso/managedAppConfig";
import {
  discoverOrganizationSsoByDomain,
  normalizeManagedSsoDomain,
} from "#/account/sso/organizationSso";
import { useManagedConfig } from "#/account/sso/useManagedConfig";
import type { OrganizationSsoConfig } from "#/services/records";
import { tryUntilDone } from "#/services/tryUntilDone";
import { useLoaded } from "#/services/useLoaded";

export interface ManagedSso {
  isForced: boolean;
  domain?: string;
  config?: OrganizationSsoConfig;
}

/** The single sign-on that the device's management prescribes; undefined until it is known. */
export function useManagedSso(): ManagedSso | undefined {
  const device = useManagedConfig();
  const isForced = isManagedConfigTrue(device?.forceSSO);
  const domain = normalizeManagedSsoDomain(getManagedConfigString(device?.ssoDomain));
  const { value, failure, isLoading, reload } = useLoaded(isForced ? domain : undefined, () =>
    discoverOrganizationSsoByDomain(domain ?? ""),
  );
  // Until that succeeds, the landing screen offers the usual sign-in.
  useEffect(() => (failure ? tryUntilDone(reload) : undefined), [failure, reload]);
  // Waits for the device's configuration and for a first lookup. After a failure it no longer
  // waits: callers get the rules without a config, so they can offer something else during the
  // retries.
  if (!device || (isLoading && !failure)) return undefined;
  return { isForced, domain, config: value };
}
