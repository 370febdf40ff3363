import { useFocusEffect, useNavigation } from "@react-navigation/native";
import { useCallback } from "react";
import { useCanDeleteAccount } from "#/account/deletion/useCanDeleteAccount";
import { useAppDispatch, useAppSelector } from "#/state/storeAccess";
import { DetailedMenuItem } from "#/design/cards/DetailedMenuItem";
import { Page } from "#/design/page/Page";
import {
  fetchOrganizationsRequested,
  fetchUserInfoRequested,
  selectAvailableClinics,
  selectAvailableOrganizations,
  selectCurrentClinic,
  selectCurrentOrganization,
  selectUserInfo,
} from "#/organization/accountSection";
import type { AppNavigation } from "#/routes/params";
import { Routes } from "#/routes/routes";
import type { UserInfo } from "#/services/records";
import { useAppText } from "#/texts/appText";
import { TogglyMenuItem } from "#/design/cards/TogglyMenuItem";
import { isProfileComplete } from "./profileRules";
import { SignedInUser } from "./SignedInUser";
import { useMarketingConsent } from "./useMarketingConsent";
import { useNeedsOrganization } from "./useNeedsOrganization";

/** The signed-in user, and the settings of their account. */
export function Profile() {
  const dispatch = useAppDispatch();
  const user = useAppSelector(selectUserInfo);

  useFocusEffect(
    useCallback(() => {
      dispatch(fetchUserInfoRequested({ source: "profile-focus" }));
      dispatch(fetchOrganizationsRequested({ source: "profile-focus" }));
    }, [dispatch]),
  );

  return (
    <Page edgeToEdge title={useAppText("profileHeader")} footer={<SignedInUser />}>
      <PlaceItems />
      {user && !user.isClinicAccount && <OwnAccountItems user={user} />}
      <DeleteAccountItem />
    </Page>
  );
}

/** The organization and the clinic, for users who can choose. */
function PlaceItems() {
  const navigation = useNavigation<AppNavigation>();
  const organization = useAppSelector(selectCurrentOrganization);
  const clinic = useAppSelector(selectCurrentClinic);
  const organizations = useAppSelector(selectAvailableOrganizations);
  const clinics = useAppSelector(selectAvailableClinics).filter(
    ({ organizationId }) => organizationId === organization?.id,
  );
  const switchOrganization = useAppText("switchToAnotherOrganization");
  const switchClinic = useAppText("switchToAnotherClinic");
  return (
    <>
      {organizations.length > 1 && (
        <DetailedMenuItem
          text={switchOrganization}
          detail={organization?.name}
          showDetailOnSecondRow
          onPressed={() => navigation.navigate(Routes.OrganizationSelector)}
        />
      )}
      {organization && clinics.length > 1 && (
        <DetailedMenuItem
          text={switchClinic}
          detail={clinic?.username}
          showDetailOnSecondRow
          onPressed={() =>
            navigation.navigate(Routes.ClinicSelector, { organizationId: organization?.id })
          }
        />
      )}
    </>
  );
}

/** A clinic's shared account has none of these. */
function OwnAccountItems({ user }: { user: UserInfo }) {
  const navigation = useNavigation<AppNavigation>();
  const needsOrganization = useNeedsOrganization();
  const { toggled, disabled, handleMarketingConsentToggle } = useMarketingConsent();
  const completeProfile = useAppText("profile_completeProfile");
  const verifyEmail = useAppText("verifyEmail");
  const marketingEmails = useAppText("marketingEmails");
  const password = useAppText(user.hasPassword ? "portal_accountChangePassword" : "createPassword");
  const toPassword = user.hasPassword ? Routes.ChangePassword : Routes.CreatePassword;
  return (
    <>
      {!isProfileComplete(user, needsOrganization) && (
        <DetailedMenuItem
          text={completeProfile}
          showActionIndicator
          onPressed={() => navigation.navigate(Routes.EditProfile)}
        />
      )}
      {!user.isEmailConfirmed && user.email && (
        <DetailedMenuItem
          text={verifyEmail}
          detail={user.email}
          showDetailOnSecondRow
          showActionIndicator
          onPressed={() => navigation.navigate(Routes.VerifyEmail)}
        />
      )}
      <TogglyMenuItem
        text={marketingEmails}
        toggled={toggled}
        disabled={disabled}
        onToggle={handleMarketingConsentToggle}
      />
      <DetailedMenuItem text={password} onPressed={() => navigation.navigate(toPassword)} />
    </>
  );
}

function DeleteAccountItem() {
  const navigation = useNavigation<AppNavigation>();
  const canDelete = useCanDeleteAccount();
  const text = useAppText("accountSettings_deleteAccount");
  if (!canDelete) return null;
  return (
    <DetailedMenuItem text={text} onPressed={() => navigation.navigate(Routes.DeleteAccount)} />
  );
}
