import { useEffect, useRef, useSyncExternalStore } from "react";
import type { RootState } from "#/state/RootState";
import { useAppSelector } from "#/state/storeAccess";
import {
  ensureRemoteConfigInitialized,
  getRemoteConfigValue,
  refreshRemoteConfig,
  remoteConfigDefaults,
  subscribeToRemoteConfigUpdates,
} from "#/services/remoteConfig";
import { logUserPropertySyncEvent } from "#/services/telemetry/targetingProperties";
import { foundAppTextMatch, getAppText } from "./appText";
import type { AppTextKey } from "./AppTextKey";

export interface FeatureFlagOptions {
  /** The feature is on if this is set in the remote configuration or in the user's own flags. */
  flagKey?: string;
  /** The feature is off if the user's language lacks this text. */
  appTextKey?: AppTextKey;
  /** Used until the remote configuration is initialised. */
  defaultValue?: boolean;
  /** The remote configuration is fetched again when one of these values changes, such as the organization's id. */
  refetchOnChange?: readonly unknown[];
}

const nothing = () => {};

function getDefaultFlagValue(flagKey: string | undefined, defaultValue?: boolean): boolean {
  if (defaultValue !== undefined) return defaultValue;
  return flagKey !== undefined && remoteConfigDefaults[flagKey] === true;
}

function readRemoteFlagValue(flagKey: string | undefined, defaultValue?: boolean): boolean {
  const fallback = getDefaultFlagValue(flagKey, defaultValue);
  if (!flagKey) return fallback;
  try {
    const value = getRemoteConfigValue(flagKey);
    return value.getSource() === "static" ? fallback : value.asBoolean();
  } catch {
    return fallback;
  }
}

function useRemoteFlag(flagKey: string | undefined, defaultValue: boolean | undefined): boolean {
  const subscribe = (onChange: () => void) => {
    if (!flagKey) return nothing;
    const unsubscribe = subscribeToRemoteConfigUpdates((updatedKeys) => {
      if (!updatedKeys || updatedKeys.has(flagKey)) onChange();
    });
    ensureRemoteConfigInitialized().then(onChange, nothing);
    return unsubscribe;
  };
  return useSyncExternalStore(subscribe, () => readRemoteFlagValue(flagKey, defaultValue));
}

function useRefetchOnChange(
  flagKey: string | undefined,
  defaultValue: boolean | undefined,
  values: readonly unknown[] = [],
): void {
  const watched = values.length > 0 ? JSON.stringify(values) : null;
  const hasSeenValues = useRef(false);
  useEffect(() => {
    if (!flagKey || watched === null) return;
    if (hasSeenValues.current) logUserPropertySyncEvent().then(refreshRemoteConfig).catch(nothing);
    hasSeenValues.current = true;
  }, [flagKey, defaultValue, watched]);
}

const noFlags: Record<string, boolean> = {};
export const selectUserFeatureFlags = (state: RootState) =>
  state.account.userFeatureFlags ?? noFlags;

function isSwitchedOn(
  state: RootState,
  { flagKey, appTextKey }: FeatureFlagOptions,
  isRemoteOn: boolean,
): boolean {
  const isFlagOn = !flagKey || isRemoteOn || selectUserFeatureFlags(state)[flagKey] === true;
  return (
    isFlagOn &&
    (!appTextKey ||
      foundAppTextMatch(
        getAppText(state.entities.appTexts, state.settings.userLocale, appTextKey, {
          useDefaultLanguageFallback: false,
        }),
      ))
  );
}

/** Whether an optional feature is on. */
export function useFeatureFlag(options: FeatureFlagOptions = {}): boolean {
  const { flagKey, defaultValue, refetchOnChange } = options;
  const isRemoteOn = useRemoteFlag(flagKey, defaultValue);
  useRefetchOnChange(flagKey, defaultValue, refetchOnChange);
  return useAppSelector((state) => isSwitchedOn(state, options, isRemoteOn));
}

/** The same for code outside views. */
export const readFeatureFlag = (state: RootState, options: FeatureFlagOptions): boolean =>
  isSwitchedOn(state, options, readRemoteFlagValue(options.flagKey, options.defaultValue));
