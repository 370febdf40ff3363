import { useAppSelector } from "#/state/storeAccess";
import type { RootState } from "#/core/store";
import type { OrganizationSettingName } from "#/services/records";
import { SESSION_LOGGING_FEATURE_FLAG_KEY } from "#/services/remoteConfig";
import { useFeatureFlag } from "#/texts/useFeatureFlag";

function isSettingOn(state: RootState, setting: OrganizationSettingName): boolean {
  const value = state.account.organization?.settings?.find(({ name }) => name === setting)?.value;
  return value?.trim().toLowerCase() === "true";
}

const selectIsHiddenByOrganization = (state: RootState) =>
  isSettingOn(state, "HideOptInFeatures") && isSettingOn(state, "DisableSessionLogging");

/** Whether the user has a session log at all. */
export function useSessionLogging(): { featureAvailable: boolean } {
  const isOn = useFeatureFlag({
    flagKey: SESSION_LOGGING_FEATURE_FLAG_KEY,
    appTextKey: "featureFlag_sessionLogging",
  });
  const isHidden = useAppSelector(selectIsHiddenByOrganization);
  return { featureAvailable: isOn && !isHidden };
}
