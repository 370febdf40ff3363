import type { RootState } from "#/state/RootState";
import { useAppSelector } from "#/state/storeAccess";
import { selectIsAllowedToUseLiveTranslate } from "#/live_translate/liveTranslateSection";
import type { Language, Organization, OrganizationSettingName } from "#/services/records";
import { readFeatureFlag, useFeatureFlag } from "#/texts/useFeatureFlag";
import { selectCurrentOrganization } from "./accountSection";

export function getOrganizationSetting(
  organization: Organization | null | undefined,
  wanted: OrganizationSettingName,
): string | undefined {
  return organization?.settings?.find(({ name }) => name === wanted)?.value;
}

/** Whether phrases without a verified translation in this language are shown translated by machine. */
export const selectShowLiveTranslatePhrases = (
  state: RootState,
  language: Language | undefined,
): boolean =>
  getOrganizationSetting(selectCurrentOrganization(state), "BlockLiveTranslatePhrases") !==
    "true" &&
  selectIsAllowedToUseLiveTranslate(state) &&
  language?.capabilities.machineTranslation === true;

/** How sure a machine translation has to be, in percent. None: any is shown. */
export function selectLiveTranslateAccuracyThreshold(state: RootState): number | undefined {
  const value = getOrganizationSetting(
    selectCurrentOrganization(state),
    "LiveTranslateAccuracyThreshold",
  );
  const threshold = parseFloat(value ?? "");
  return Number.isNaN(threshold) ? undefined : threshold;
}

const handsFreeFlag = {
  flagKey: "feature_hands_free",
  appTextKey: "featureFlag_handsFree",
} as const;

const allowsHandsFree = (organization: Organization | null): boolean =>
  getOrganizationSetting(organization, "HandsFreeModeEnabled") !== "false";

/** Whether people may just talk, at this moment. */
export const readHandsFreeEnabled = (state: RootState): boolean =>
  readFeatureFlag(state, handsFreeFlag) && allowsHandsFree(selectCurrentOrganization(state));

/** What the organization switches on and off, for a language whose machine translation matters. */
export function useOrganizationSettings(language?: Language) {
  const organization = useAppSelector(selectCurrentOrganization);
  const allowLiveTranslate = useAppSelector(selectIsAllowedToUseLiveTranslate);
  const showLiveTranslatePhrases = useAppSelector((state) =>
    selectShowLiveTranslatePhrases(state, language),
  );
  const handsFreeFeatureEnabled = useFeatureFlag({
    ...handsFreeFlag,
    // The first organization is no change from another one.
    refetchOnChange: organization ? [organization.id] : [],
  });
  const liveTranslateAccuracyThreshold = useAppSelector(selectLiveTranslateAccuracyThreshold);
  return {
    hideOptInFeatures: getOrganizationSetting(organization, "HideOptInFeatures") === "true",
    allowLiveTranslate,
    liveTranslateAccuracyThreshold,
    showLiveTranslatePhrases,
    handsFreeFeatureEnabled,
    handsFreeEnabled: handsFreeFeatureEnabled && allowsHandsFree(organization),
  };
}
