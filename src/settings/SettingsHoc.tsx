import { useNavigation } from "@react-navigation/native";
import Award from "lucide-react-native/icons/award";
import FileText from "lucide-react-native/icons/file-text";
import Globe from "lucide-react-native/icons/globe";
import Languages from "lucide-react-native/icons/languages";
import User from "lucide-react-native/icons/user";
import type { ReactNode } from "react";
import { StyleSheet } from "react-native";
import { roundToDecimal } from "#/state/roundToDecimal";
import { selectTextScaleMultiplier, setTextScaleMultiplier } from "#/state/settingsSection";
import { useAppDispatch, useAppSelector } from "#/state/storeAccess";
import { DetailedMenuItem } from "#/design/cards/DetailedMenuItem";
import { MenuSection } from "#/design/cards/MenuSection";
import { PlainMenuItem } from "#/design/cards/PlainMenuItem";
import { SliderMenuItem } from "#/design/cards/SliderMenuItem";
import type { Icon } from "#/design/icons/Icon";
import { Page } from "#/design/page/Page";
import { AppTextSecondary } from "#/design/text/AppText";
import { atomColors } from "#/design/tokens/atomColors";
import { theme } from "#/design/tokens/theme";
import { selectPatientLanguageName, selectUserLanguageName } from "#/languages/chosenLanguageNames";
import { openInAppBrowser } from "#/platform/links";
import { isWebBuild } from "#/platform/target";
import type { AppNavigation } from "#/routes/params";
import { Routes } from "#/routes/routes";
import { appVersion } from "#/services/deviceInfo";
import { UserProperties } from "#/services/telemetry/userProperties";
import { foundAppTextMatch, useAppText } from "#/texts/appText";
import type { AppTextKey } from "#/texts/AppTextKey";
import { alertGeneral } from "#/texts/generalAlert";
import { SessionLoggingSettingsContent } from "#/session_log/settings/SessionLoggingSettingsContent";
import { useSessionLogging } from "#/session_log/useSessionLogging";
import { AppSection } from "./AppSection";
import { AudioSettings } from "./audio/AudioSettings";
import { FollowUsSection } from "./follow/FollowUsSection";
import { LibrarySection } from "./LibrarySection";
import { SignOutButton } from "./SignOutButton";
import { useCanAccessProfile } from "./useCanAccessProfile";

const inTeal = (Glyph: Icon): ReactNode => (
  <Glyph width={24} height={24} color={atomColors.T80LMRTealDark} />
);

/** The app's settings, with the button to sign out. */
export function SettingsHoc() {
  const navigation = useNavigation<AppNavigation>();
  const canAccessProfile = useCanAccessProfile();
  const appLanguage = useAppText("appLanguage");
  const patientLanguage = useAppText("header_languageSelector");

  return (
    <Page edgeToEdge title={useAppText("header_settings")}>
      <MenuSection title={useAppText("language")}>
        <DetailedMenuItem
          testID="settings-app-language"
          text={appLanguage}
          buttonAccessibilityLabel={appLanguage}
          icon={inTeal(Globe)}
          detail={useAppSelector(selectUserLanguageName)}
          onPressed={() => navigation.navigate(Routes.UserLanguageSelector)}
        />
        <DetailedMenuItem
          testID="settings-patient-language"
          text={patientLanguage}
          buttonAccessibilityLabel={patientLanguage}
          icon={inTeal(Languages)}
          detail={useAppSelector(selectPatientLanguageName)}
          onPressed={() => navigation.navigate(Routes.TargetLanguageSelector)}
        />
      </MenuSection>
      {canAccessProfile && <ProfileSection />}
      <LibrarySection />
      <AudioSettings />
      <TextSizeSection />
      <SessionLogSection />
      {!isWebBuild && <AppSection />}
      <MenuSection title={useAppText("settingSectionLMR")}>
        <PageItem
          textKey="privacyPolicyLink"
          addressKey="link_termsAndConditions"
          icon={FileText}
        />
        <PageItem textKey="aboutUsTitle" addressKey="link_aboutUs" icon={Award} />
      </MenuSection>
      <FollowUsSection />
      <SignOutButton />
      <AppTextSecondary fontSizeMultiplier={0.9} style={styles.footer}>
        Lumaro {appVersion}
      </AppTextSecondary>
    </Page>
  );
}

function ProfileSection() {
  const navigation = useNavigation<AppNavigation>();
  return (
    <MenuSection title={useAppText("header_profile")}>
      <PlainMenuItem
        text={useAppText("profileHeader")}
        icon={inTeal(User)}
        onPressed={() => navigation.navigate(Routes.Profile)}
      />
    </MenuSection>
  );
}

function SessionLogSection() {
  const title = useAppText("settings_sessionLoggingSection");
  const { featureAvailable } = useSessionLogging();
  if (!featureAvailable) return null;
  return (
    <MenuSection title={title}>
      <SessionLoggingSettingsContent />
    </MenuSection>
  );
}

const inUsersLanguage = { useDefaultLanguageFallback: false };

function TextSizeSection() {
  const dispatch = useAppDispatch();
  const multiplier = useAppSelector(selectTextScaleMultiplier);
  const title = useAppText("accessibility", inUsersLanguage);
  const label = useAppText("settings_textScale", inUsersLanguage);
  if (!foundAppTextMatch(title) || !foundAppTextMatch(label)) return null;

  const update = (value: number) => {
    const rounded = roundToDecimal(value, 1);
    dispatch(setTextScaleMultiplier(rounded));
    UserProperties.textScale(rounded);
  };
  return (
    <MenuSection title={title}>
      <SliderMenuItem
        text={`${label}: ${multiplier.toFixed(1)}x`}
        minimumValue={1}
        maximumValue={2}
        step={0.1}
        currentValue={multiplier}
        updateValue={update}
      />
    </MenuSection>
  );
}

/** Opens a page whose address is itself a text, since each language may have its own. */
function PageItem(props: { textKey: AppTextKey; addressKey: AppTextKey; icon: Icon }) {
  const address = useAppText(props.addressKey);
  return (
    <PlainMenuItem
      text={useAppText(props.textKey)}
      icon={inTeal(props.icon)}
      onPressed={() => void openInAppBrowser(address).catch(alertGeneral)}
    />
  );
}

const styles = StyleSheet.create({
  footer: { marginTop: 24, textAlign: "center", color: theme.text.pale },
});
