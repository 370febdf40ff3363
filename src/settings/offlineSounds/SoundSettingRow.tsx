/*
 * Row with a language's name, its offline status and a switch. Turning the switch only dispatches
 * an action; the row has no state of its own. What it shows comes back through the offline status
 * hook, which feeds both the status text and the position of the switch.
 */
import { StyleSheet, View } from "react-native";
import { useLanguageOfflineStatus } from "#/content/offline/useLanguageOfflineStatus";
import { useOfflineStatusText } from "#/content/offline/useOfflineStatusText";
import { addOfflineLanguage, removeOfflineLanguage } from "#/content/soundSections";
import { AppTextSecondary } from "#/design/text/AppText";
import { atomColors } from "#/design/tokens/atomColors";
import { theme } from "#/design/tokens/theme";
import { designSystemSizes, MIN_PRESSABLE_SIZE } from "#/design/tokens/sizes";
import type { Language } from "#/services/records";
import { amplitudeLogger, AmplitudeLogTypes } from "#/services/telemetry/amplitudeLogger";
import { useAppDispatch } from "#/state/storeAccess";
import { AppSwitch } from "#/design/cards/AppSwitch";

/** Keeps one language on the device or removes it, and shows the progress. */
export function SoundSettingRow({ language, isFirst }: { language: Language; isFirst: boolean }) {
  const dispatch = useAppDispatch();
  const offlineStatus = useLanguageOfflineStatus(language);
  const status = useOfflineStatusText(offlineStatus);

  const change = (isOn: boolean) => {
    dispatch(isOn ? addOfflineLanguage({ language }) : removeOfflineLanguage({ language }));
    // Removing a language is not logged, so the event below stands for switches turned on.
    if (!isOn) return;
    void amplitudeLogger.log(AmplitudeLogTypes.LANGUAGE_DOWNLOADED, {
      cultureCode: language.languageCode,
    });
  };
  // Each row draws the line above itself, so the first goes without and no line ends up at the top
  // of the list. The status joins the switch's accessibility label when there is one, so a screen
  // reader can announce it together with the name.
  return (
    <View style={[styles.row, !isFirst && styles.line]}>
      {/* In large text the status is below the name. */}
      <View style={styles.texts}>
        <AppTextSecondary style={styles.name}>{language.name}</AppTextSecondary>
        <AppTextSecondary fontSizeMultiplier={13 / 15} style={styles.status}>
          {status}
        </AppTextSecondary>
      </View>
      <AppSwitch
        accessibilityLabel={status ? `${language.name}, ${status}` : language.name}
        value={offlineStatus.isOfflineLanguage}
        onValueChange={change}
      />
    </View>
  );
}

/**
 * The name grows and so pushes the status to the far end of the line; when both don't fit,
 * `flexWrap` moves the status below.
 */
const styles = StyleSheet.create({
  row: {
    flexDirection: "row",
    alignItems: "center",
    gap: 12,
    minHeight: MIN_PRESSABLE_SIZE,
    marginHorizontal: designSystemSizes.layout.gutter,
    paddingVertical: 12,
  },
  line: { borderTopWidth: 1, borderTopColor: atomColors.N30Platinum },
  texts: { flex: 1, flexDirection: "row", flexWrap: "wrap", alignItems: "center", columnGap: 12 },
  name: { flexGrow: 1 },
  status: { color: theme.text.pale },
});
