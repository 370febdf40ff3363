import Trash2 from "lucide-react-native/icons/trash-2";
import { StyleSheet, View } from "react-native";
import { TextButton } from "#/design/buttons/TextButton";
import { Page } from "#/design/page/Page";
import { NoAccess } from "#/design/states/NoAccess";
import { designSystemSizes } from "#/design/tokens/sizes";
import { useAppSelector } from "#/state/storeAccess";
import { useAppText } from "#/texts/appText";
import { askFirst } from "#/texts/eventTexts";
import { clearSessionLog } from "../clearSessionLog";
import {
  selectHasSessionLogEntries,
  selectSessionLoggingStoredSessions,
} from "../sessionLoggingSection";
import { useSessionLogging } from "../useSessionLogging";
import { SessionLoggingSettingsContent } from "./SessionLoggingSettingsContent";

async function eraseAll(): Promise<void> {
  const isSure = await askFirst({
    title: "sessionLog_clearConfirmationTitle",
    message: "sessionLog_clearConfirmationBody",
    confirm: "delete",
    isDestructive: true,
  });
  if (isSure) clearSessionLog();
}

export function SessionLoggingSettings() {
  const { featureAvailable } = useSessionLogging();
  const hasEntries = useAppSelector(selectHasSessionLogEntries);
  const hasSaved = useAppSelector(selectSessionLoggingStoredSessions).length > 0;
  const title = useAppText("sessionLog_settingsLink");
  const eraseText = useAppText("sessionLog_removeTranslationHistory");
  if (!featureAvailable) return <NoAccess />;
  return (
    <Page edgeToEdge title={title}>
      <SessionLoggingSettingsContent />
      <View style={styles.erase}>
        <TextButton
          text={eraseText}
          icon={Trash2}
          iconSize={24}
          colorProfile="destructive"
          disabled={!hasEntries && !hasSaved}
          onPress={eraseAll}
        />
      </View>
    </Page>
  );
}

const styles = StyleSheet.create({
  erase: {
    alignItems: "flex-start",
    marginTop: 24,
    paddingHorizontal: designSystemSizes.layout.gutter,
  },
});
