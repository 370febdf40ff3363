import { StyleSheet, View } from "react-native";
import { TogglyMenuItem } from "#/design/cards/TogglyMenuItem";
import { AppTextSecondary } from "#/design/text/AppText";
import { atomColors } from "#/design/tokens/atomColors";
import { designSystemSizes } from "#/design/tokens/sizes";
import { amplitudeLogger } from "#/services/telemetry/amplitudeLogger";
import { useAppDispatch, useAppSelector } from "#/state/storeAccess";
import { foundAppTextMatch, useAppText } from "#/texts/appText";
import type { AppTextKey } from "#/texts/AppTextKey";
import {
  selectSessionLoggingUserSettings,
  setClearOnSignOutEnabled,
  setSessionLogDisplayMode,
  setSessionLoggingEnabled,
} from "../sessionLoggingSection";
import { useSessionLogging } from "../useSessionLogging";

/** Whether a log is kept, for how long, and what of it is shown. */
export function SessionLoggingSettingsContent() {
  const dispatch = useAppDispatch();
  const { featureAvailable, enabled, disableViaOrganization } = useSessionLogging();
  const settings = useAppSelector(selectSessionLoggingUserSettings);
  const enableText = useAppText("settings_sessionLoggingEnable");
  const clearText = useAppText("settings_sessionLoggingClearOnSignOut");
  const bothText = useAppText("sessionLog_displayModeLabel");
  if (!featureAvailable) return null;

  const toggleLogging = (isOn: boolean) => {
    dispatch(setSessionLoggingEnabled(isOn));
    amplitudeLogger.logSessionLogSettingChanged("sessionLoggingEnabled", isOn);
  };
  const toggleClearOnSignOut = (isOn: boolean) => {
    dispatch(setClearOnSignOutEnabled(isOn));
    amplitudeLogger.logSessionLogSettingChanged("clearOnSignOut", isOn);
  };
  const toggleBothLanguages = (isOn: boolean) => {
    const mode = isOn ? "bothLanguages" : "myLanguage";
    dispatch(setSessionLogDisplayMode(mode));
    amplitudeLogger.logSessionLogSettingChanged("displayMode", mode);
  };
  return (
    <View>
      <TogglyMenuItem
        text={enableText}
        toggled={settings.enabled}
        disabled={disableViaOrganization}
        onToggle={toggleLogging}
      />
      <Explanation textKey="settings_sessionLoggingEnableDescription" />
      <TogglyMenuItem
        text={clearText}
        toggled={settings.clearOnSignOut}
        disabled={!enabled}
        onToggle={toggleClearOnSignOut}
      />
      <Explanation textKey="sessionLog_clearConfirmationBody" />
      <TogglyMenuItem
        text={bothText}
        toggled={settings.displayMode === "bothLanguages"}
        disabled={!enabled}
        onToggle={toggleBothLanguages}
      />
    </View>
  );
}

function Explanation({ textKey }: { textKey: AppTextKey }) {
  const text = useAppText(textKey);
  if (!foundAppTextMatch(text)) return null;
  return (
    <AppTextSecondary fontSizeMultiplier={0.9} style={styles.explanation}>
      {text}
    </AppTextSecondary>
  );
}

const styles = StyleSheet.create({
  explanation: {
    marginHorizontal: designSystemSizes.layout.gutter,
    marginBottom: 12,
    color: atomColors.N70DavysGray,
  },
});
