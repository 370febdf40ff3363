import { CommonActions, useNavigation } from "@react-navigation/native";
import X from "lucide-react-native/icons/x";
import { View } from "react-native";
import { PressableIcon, PressAreaAlignment } from "#/design/buttons/PressableIcon";
import { TextButton } from "#/design/buttons/TextButton";
import { useMediaQueries } from "#/design/text/useMediaQueries";
import { atomColors } from "#/design/tokens/atomColors";
import { getHeaderIconSize } from "#/design/tokens/sizes";
import { leaveScreen } from "#/routes/leaveScreen";
import type { AppNavigation } from "#/routes/params";
import { GlobalRoutes, Routes } from "#/routes/routes";
import { amplitudeLogger } from "#/services/telemetry/amplitudeLogger";
import { useAppText } from "#/texts/appText";

export function CloseTutorialButton() {
  const navigation = useNavigation<AppNavigation>();
  const { isTablet } = useMediaQueries();
  const size = getHeaderIconSize(isTablet, 20);
  return (
    <PressableIcon
      iconWidth={size}
      pressAreaAlignment={PressAreaAlignment.Left}
      accessibilityLabel={useAppText("accessibility_close")}
      onPress={() => {
        amplitudeLogger.logSkippedTryPlaylistTutorial(Routes.TutorialSplashScreen);
        leaveScreen(navigation);
      }}
    >
      {({ pressed }) => (
        <View style={{ opacity: pressed ? 0.8 : 1 }}>
          <X width={size} height={size} color={atomColors.N90EerieBlack} />
        </View>
      )}
    </PressableIcon>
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
        navigation.dispatch(
          CommonActions.reset({ index: 0, routes: [{ name: GlobalRoutes.Tabs }] }),
        );
      }}
    />
  );
}
