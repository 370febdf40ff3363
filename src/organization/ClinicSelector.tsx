import { StackActions, useNavigation, useRoute, type RouteProp } from "@react-navigation/native";
import { useSignOut } from "#/account/authSection";
import { useAppDispatch, useAppSelector } from "#/state/storeAccess";
import { useBackPress } from "#/design/overlays/useBackPress";
import { fetchClinicPlaylists } from "#/library/playlistsSection";
import { leaveScreen } from "#/routes/leaveScreen";
import { showTabs } from "#/routes/openInTab";
import type { AppNavigation, RouteParams } from "#/routes/params";
import { Routes } from "#/routes/routes";
import type { Clinic, Organization } from "#/services/records";
import { useAppText } from "#/texts/appText";
import {
  selectAvailableClinics,
  selectAvailableOrganizations,
  selectCurrentClinic,
  selectCurrentOrganization,
  selectIsMdmLoggedIn,
  setCurrentClinic,
  setOrganization,
} from "./accountSection";
import { GateScreen, useFinishLoading } from "./GateScreen";
import { getClinicsOfOrganization } from "./organizationValidation";
import { PlaceList } from "./PlaceList";
import { sameId } from "#/services/sameId";

const getName = ({ username }: Clinic) => username;

interface ClinicListProps {
  organization: Organization | null;
  title?: string;
  onChosen?: () => void;
}

function ClinicList({ organization, title, onChosen }: ClinicListProps) {
  const dispatch = useAppDispatch();
  const clinics = useAppSelector(selectAvailableClinics);
  const current = useAppSelector(selectCurrentClinic);
  return (
    <PlaceList
      listTitle={title}
      places={getClinicsOfOrganization(clinics, organization)}
      currentItem={current ?? undefined}
      getItemName={getName}
      isDisabled={({ isDeactivated }) => isDeactivated}
      onOptionSelected={(clinic) => {
        dispatch(setOrganization(organization));
        dispatch(setCurrentClinic(clinic));
        dispatch(fetchClinicPlaylists(clinic.id));
        onChosen?.();
      }}
      searchPlaceholder={useAppText("search_clinicPlaceholder")}
      noItemsFoundMessage={useAppText("clinicSelector_emptyStateHeader")}
    />
  );
}

/** Chooses the clinic: before the app opens, or later as a screen. */
export function ClinicSelector({ isInitialSelector = false }) {
  return isInitialSelector ? <InitialSelector /> : <SelectorScreen />;
}

function InitialSelector() {
  const dispatch = useAppDispatch();
  const organization = useAppSelector(selectCurrentOrganization);
  const hasOtherOrganizations = useAppSelector(
    (state) => selectAvailableOrganizations(state).length > 1,
  );
  const isMdmLoggedIn = useAppSelector(selectIsMdmLoggedIn);
  const { signOutAndClearData } = useSignOut();
  useFinishLoading();

  const goBack = () => {
    if (hasOtherOrganizations) dispatch(setOrganization(null));
    else if (!isMdmLoggedIn) signOutAndClearData();
  };
  useBackPress(() => {
    goBack();
    return true;
  });

  return (
    <GateScreen
      title={useAppText("header_clinicSelector")}
      onBack={isMdmLoggedIn && !hasOtherOrganizations ? undefined : goBack}
    >
      <ClinicList organization={organization} />
    </GateScreen>
  );
}

function SelectorScreen() {
  const navigation = useNavigation<AppNavigation>();
  const { params } = useRoute<RouteProp<RouteParams, "ClinicSelector">>();
  const current = useAppSelector(selectCurrentOrganization);
  const organizations = useAppSelector(selectAvailableOrganizations);
  // The id may come from the address bar, so it is only used if the user belongs to that organization.
  const asked = organizations.find(({ id }) => sameId(id, params?.organizationId));

  const leave = () => {
    const { index, routes } = navigation.getState();
    // Leaves the list of organizations, too, if the user came from there.
    if (asked && index > 1) navigation.dispatch(StackActions.pop(2));
    else if (asked && index === 1 && routes[0]?.name === Routes.OrganizationSelector)
      showTabs(navigation);
    else leaveScreen(navigation);
  };
  return (
    <ClinicList
      organization={asked ?? current}
      title={useAppText("header_clinicSelector")}
      onChosen={leave}
    />
  );
}
