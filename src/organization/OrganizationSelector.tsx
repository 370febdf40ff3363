import { useNavigation } from "@react-navigation/native";
import { useState } from "react";
import { useSignOut } from "#/account/authSection";
import { useAppDispatch, useAppSelector } from "#/state/storeAccess";
import { leaveScreen } from "#/routes/leaveScreen";
import type { AppNavigation } from "#/routes/params";
import { Routes } from "#/routes/routes";
import type { Clinic, Organization } from "#/services/records";
import { useAppText } from "#/texts/appText";
import {
  selectAvailableClinics,
  selectAvailableOrganizations,
  selectCurrentOrganization,
  selectIsMdmLoggedIn,
  setCurrentClinic,
  setOrganization,
} from "./accountSection";
import { GateScreen, useFinishLoading } from "./GateScreen";
import {
  chooseClinic,
  getClinicsOfOrganization,
  getOrganizationValidation,
} from "./organizationValidation";
import { PlaceList } from "./PlaceList";

const getName = ({ name }: Organization) => name ?? "";

function useEnter() {
  const dispatch = useAppDispatch();
  return (organization: Organization, clinics: readonly Clinic[]) => {
    dispatch(setOrganization(organization));
    dispatch(setCurrentClinic(chooseClinic(clinics, null)));
  };
}

interface OrganizationListProps {
  title?: string;
  onChosen: (organization: Organization, clinics: Clinic[]) => void;
}

function OrganizationList({ title, onChosen }: OrganizationListProps) {
  const [chosen, setChosen] = useState<Organization>();
  const organizations = useAppSelector(selectAvailableOrganizations);
  const clinics = useAppSelector(selectAvailableClinics);
  const current = useAppSelector(selectCurrentOrganization);
  return (
    <PlaceList
      listTitle={title}
      places={organizations}
      currentItem={chosen ?? current ?? undefined}
      getItemName={getName}
      isDisabled={(organization) =>
        !getOrganizationValidation(organization, getClinicsOfOrganization(clinics, organization))
          .valid
      }
      onOptionSelected={(organization) => {
        setChosen(organization);
        onChosen(organization, getClinicsOfOrganization(clinics, organization));
      }}
      searchPlaceholder={useAppText("search_organizationPlaceholder")}
      noItemsFoundMessage={useAppText("organizationSelector_emptyStateHeader")}
    />
  );
}

/** Chooses the organization: before the app opens, or later as a screen. */
export function OrganizationSelector({ isInitialSelector = false }) {
  return isInitialSelector ? <InitialSelector /> : <SelectorScreen />;
}

function InitialSelector() {
  const enter = useEnter();
  const isMdmLoggedIn = useAppSelector(selectIsMdmLoggedIn);
  const { signOutAndClearData } = useSignOut();
  useFinishLoading();
  return (
    <GateScreen
      title={useAppText("header_organizationSelector")}
      onBack={isMdmLoggedIn ? undefined : () => signOutAndClearData()}
    >
      <OrganizationList onChosen={enter} />
    </GateScreen>
  );
}

function SelectorScreen() {
  const enter = useEnter();
  const navigation = useNavigation<AppNavigation>();
  return (
    <OrganizationList
      title={useAppText("header_organizationSelector")}
      onChosen={(organization, clinics) => {
        // The organization changes only once the clinic is chosen, too.
        if (clinics.length > 1) {
          navigation.navigate(Routes.ClinicSelector, { organizationId: organization.id });
          return;
        }
        enter(organization, clinics);
        leaveScreen(navigation);
      }}
    />
  );
}
