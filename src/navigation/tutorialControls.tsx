import { useNavigation } from "@react-navigation/native";
import { TextButton } from "#/design/buttons/TextButton";
import { CrossButton } from "#/design/headers/CrossButton";
import { leaveScreen } from "#/routes/leaveScreen";
import { showTabs } from "#/routes/openInTab";
import type { AppNavigation } from "#/routes/params";
import { Routes } from "#/routes/routes";
import { amplitudeLogger } from "#/services/telemetry/amplitudeLogger";
import { useAppText } from "#/texts/appText";

export function CloseTutorialButton() {
  const navigation = useNavigation<AppNavigation>();
  return (
    <CrossButton
      accessibilityLabel={useAppText("accessibility_close")}
      onPress={() => {
        amplitudeLogger.logSkippedTryPlaylistTutorial(Routes.TutorialSplashScreen);
        leaveScreen(navigation);
      }}
    />
  );
}

export function LeaveTutorialButton({ from, color }: { from: Routes; color: string }) {
  const navigation = useNavigation<AppNavigation>();
  return (
    <TextButton
      text={useAppText("leaveDemo")}
      textStyle={{ color }}
      onPress={() => {
        amplitudeLogger.logSkippedTryPlaylistTutorial(from);
        showTabs(navigation);
      }}
    />
  );
}
