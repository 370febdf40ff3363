import type { RootState } from "#/state/RootState";
import { persistSelectedPackageKeys } from "#/organization/accountSection";
import { amplitudeLogger } from "#/services/telemetry/amplitudeLogger";
import { getStore } from "#/state/storeHandle";
import { sortPackageKeys } from "#/texts/contentPackages";
import {
  selectEffectivePackageKeys,
  selectIsOrganizationPackageEnforced,
  selectPublicPackages,
  selectSelectedPackageKeys,
} from "#/texts/packagesInForce";

/** The packages whose switches are on. */
export const getPackageKeysForToggles = (state: RootState): string[] =>
  selectIsOrganizationPackageEnforced(state)
    ? selectEffectivePackageKeys(state)
    : (selectSelectedPackageKeys(state) ?? selectEffectivePackageKeys(state));

/** Starts from the current state of the store, so that quick changes add up. */
export function switchPackage(name: string, isOn: boolean): void {
  const { dispatch, getState } = getStore();
  const state = getState();
  if (selectIsOrganizationPackageEnforced(state)) return;
  const others = getPackageKeysForToggles(state).filter((key) => key !== name);
  const keys = sortPackageKeys(isOn ? [...others, name] : others, selectPublicPackages(state));
  dispatch(persistSelectedPackageKeys(keys));
  amplitudeLogger.logPackageToggle(name, isOn ? "enabled" : "disabled");
}
