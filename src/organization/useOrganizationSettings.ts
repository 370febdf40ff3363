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

/** Whether phrases without a verified translation are shown with a machine translation in this language. */
export const selectShowLiveTranslatePhrases = (
  state: RootState,
  language: Language | undefined,
): boolean =>
  getOrganizationSetting(selectCurrentOrganization(state), "BlockLiveTranslatePhrases") !==
    "true" &&
  selectIsAllowedToUseLiveTranslate(state) &&
  language?.capabilities.machineTranslation === true;

/** The accuracy in percent that a machine translation needs. Undefined: all are shown. */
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

/** Whether hands-free conversations are switched on now. */
export const readHandsFreeEnabled = (state: RootState): boolean =>
  readFeatureFlag(state, handsFreeFlag) && allowsHandsFree(selectCurrentOrganization(state));

/** The organization's settings. `language` is the one whose phrases may be machine-translated. */
export function useOrganizationSettings(language?: Language) {
  const organization = useAppSelector(selectCurrentOrganization);
  const allowLiveTranslate = useAppSelector(selectIsAllowedToUseLiveTranslate);
  const showLiveTranslatePhrases = useAppSelector((state) =>
    selectShowLiveTranslatePhrases(state, language),
  );
  const handsFreeFeatureEnabled = useFeatureFlag({
    ...handsFreeFlag,
    // The first organization after the start doesn't count as a change.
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
