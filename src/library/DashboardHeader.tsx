import { useNavigation } from "@react-navigation/native";
import type { ReactNode } from "react";
import { StyleSheet, View } from "react-native";
import { selectTargetGender } from "#/state/settingsSection";
import { useAppSelector } from "#/state/storeAccess";
import { LanguageButton } from "#/design/buttons/LanguageButton";
import { HeaderWrapper } from "#/design/headers/HeaderWrapper";
import { TextSizeLimit } from "#/design/text/TextSizeLimit";
import { headerVariables } from "#/design/tokens/sizes";
import { selectPatientLanguageName } from "#/languages/chosenLanguageNames";
import type { AppNavigation } from "#/routes/params";
import { Routes } from "#/routes/routes";
import { useAppText } from "#/texts/appText";
import { useDashboardSideMenu } from "./DashboardSideMenuContext";
import { SessionLoggingIndicator } from "./SessionLoggingIndicator";
import { SideMenuButton } from "./SideMenuButton";
import { WhatsNewIndicator } from "./WhatsNewIndicator";

interface DashboardHeaderProps {
  onPressSettings?: () => void;
  rightComponent?: ReactNode;
  /** Shown instead of the patient's language. */
  showWhatsNewIndicator?: boolean;
}

/** The header of the tabs' first screens. */
export function DashboardHeader(props: DashboardHeaderProps) {
  const { onPressSettings, rightComponent, showWhatsNewIndicator = false } = props;
  const { openMenu } = useDashboardSideMenu();
  return (
    <HeaderWrapper>
      <View style={styles.line}>
        <View style={styles.left}>
          <SideMenuButton onPress={onPressSettings ?? openMenu} />
          <SessionLoggingIndicator />
        </View>
        {rightComponent ??
          (showWhatsNewIndicator ? (
            <WhatsNewIndicator />
          ) : (
            <TextSizeLimit value={headerVariables.largestAction}>
              <PatientLanguageButton />
            </TextSizeLimit>
          ))}
      </View>
    </HeaderWrapper>
  );
}

function PatientLanguageButton() {
  const navigation = useNavigation<AppNavigation>();
  const languageName = useAppSelector(selectPatientLanguageName);
  const targetGender = useAppSelector(selectTargetGender);
  const label = useAppText("selectPatientLanguage");
  return (
    <LanguageButton
      languageName={languageName || label}
      targetGender={targetGender}
      accessibilityLabel={label}
      onPress={() => navigation.navigate(Routes.TargetLanguageSelector)}
    />
  );
}

const styles = StyleSheet.create({
  line: {
    height: headerVariables.defaultHeight,
    flexDirection: "row",
    alignItems: "center",
    justifyContent: "space-between",
  },
  left: { flexDirection: "row", alignItems: "center" },
});
