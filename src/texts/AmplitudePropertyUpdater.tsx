import { useEffect } from "react";
import { roundToDecimal } from "#/state/roundToDecimal";
import {
  selectAutoplayPhrases,
  selectShowReplies,
  selectTextScaleMultiplier,
  selectUserLocale,
} from "#/state/settingsSection";
import { getStore } from "#/state/storeHandle";
import { useAppSelector } from "#/state/storeAccess";
import type { RootState } from "#/state/RootState";
import { UserProperties } from "#/services/telemetry/userProperties";
import { serializeEnabledPackageKeys } from "./contentPackages";
import {
  selectEffectivePackageKeys,
  selectHasSelectedPackageOverride,
  selectIsOrganizationPackageEnforced,
} from "./packagesInForce";

/** Set once; other code keeps these properties current. */
function writeOnce(): void {
  const state: RootState = getStore().getState();
  const { userInfo, organization, currentClinic } = state.account;
  UserProperties.standardAppVariant();
  if (!userInfo) {
    UserProperties.accountType(null);
    UserProperties.sharedAccountUsername(null);
  }
  UserProperties.organization(organization);
  UserProperties.clinicId(currentClinic?.id);
  UserProperties.textScale(roundToDecimal(selectTextScaleMultiplier(state), 1));
}

/** Keeps the analytics properties in step with the signed-in user's settings. */
export function AmplitudePropertyUpdater() {
  const locale = useAppSelector(selectUserLocale);
  const showReplies = useAppSelector(selectShowReplies);
  const autoplayPhrases = useAppSelector(selectAutoplayPhrases);
  const isEmailConfirmed = useAppSelector(
    (state) => state.account.userInfo?.isEmailConfirmed === true,
  );
  const packages = useAppSelector((state) =>
    // The default packages aren't reported.
    selectHasSelectedPackageOverride(state) || selectIsOrganizationPackageEnforced(state)
      ? serializeEnabledPackageKeys(selectEffectivePackageKeys(state))
      : null,
  );

  useEffect(writeOnce, []);
  useEffect(() => {
    if (locale) UserProperties.userLanguage(locale);
    UserProperties.enabledPackages(packages);
    UserProperties.repliesEnabled(showReplies);
    UserProperties.autoplayPhrasesEnabled(autoplayPhrases);
  }, [locale, packages, showReplies, autoplayPhrases]);
  useEffect(() => UserProperties.emailConfirmed(isEmailConfirmed), [isEmailConfirmed]);
  return null;
}
