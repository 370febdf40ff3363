import { useNavigation } from "@react-navigation/native";
import Building from "lucide-react-native/icons/building-2";
import Globe from "lucide-react-native/icons/globe";
import Hospital from "lucide-react-native/icons/hospital";
import Languages from "lucide-react-native/icons/languages";
import Speech from "lucide-react-native/icons/speech";
import type { ReactNode } from "react";
import { useAppSelector } from "#/state/storeAccess";
import { IconBackground } from "#/design/cards/IconBackground";
import { MediumCard } from "#/design/cards/MediumCard";
import type { Icon } from "#/design/icons/Icon";
import { atomColors } from "#/design/tokens/atomColors";
import {
  selectAvailableClinics,
  selectAvailableOrganizations,
  selectCurrentClinic,
  selectCurrentOrganization,
} from "#/organization/accountSection";
import { getClinicsOfOrganization } from "#/organization/organizationValidation";
import { selectUserLanguageName } from "#/languages/chosenLanguageNames";
import type { AppNavigation } from "#/routes/params";
import { Routes } from "#/routes/routes";
import { useAppText } from "#/texts/appText";

const teal = [atomColors.T20LightCyan, atomColors.T80LMRTealDark] as const;
const blue = [atomColors.B20UranianBlue, atomColors.B80LMRBlueDark] as const;

const inCircle = (Glyph: Icon, [circle, color]: readonly [string, string]): ReactNode => (
  <IconBackground backgroundColor={circle} size={48}>
    <Glyph width={24} height={24} color={color} />
  </IconBackground>
);

/** What a conversation begins with: the patient's language, or an interpreter. */
export function HomeShortcuts() {
  const navigation = useNavigation<AppNavigation>();
  const appLanguage = useAppSelector(selectUserLanguageName);
  const clinic = useAppSelector(selectCurrentClinic);
  const organization = useAppSelector(selectCurrentOrganization);
  const clinics = useAppSelector(selectAvailableClinics);
  const hasClinicChoice = getClinicsOfOrganization(clinics, organization).length > 1;
  const hasOrganizationChoice = useAppSelector(
    (state) => selectAvailableOrganizations(state).length > 1,
  );
  const changeOrganization = useAppText("header_organizationSelector");
  const changeClinic = useAppText("settings_changeClinic");
  return (
    <>
      <MediumCard
        title={useAppText("selectPatientLanguage")}
        icon={inCircle(Languages, teal)}
        onPress={() => navigation.navigate(Routes.TargetLanguageSelector)}
      />
      <MediumCard
        title={useAppText("interpreterService_title")}
        icon={inCircle(Speech, blue)}
        onPress={() => navigation.navigate(Routes.InterpreterServices)}
      />
      <MediumCard
        title={useAppText("appLanguage")}
        description={appLanguage}
        icon={inCircle(Globe, teal)}
        onPress={() => navigation.navigate(Routes.UserLanguageSelector)}
      />
      {hasOrganizationChoice && (
        <MediumCard
          title={changeOrganization}
          description={organization?.name}
          icon={inCircle(Building, teal)}
          onPress={() => navigation.navigate(Routes.OrganizationSelector)}
        />
      )}
      {hasClinicChoice && (
        <MediumCard
          title={changeClinic}
          description={clinic?.username}
          icon={inCircle(Hospital, blue)}
          onPress={() => navigation.navigate(Routes.ClinicSelector)}
        />
      )}
    </>
  );
}
