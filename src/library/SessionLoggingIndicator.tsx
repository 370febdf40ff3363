import { useNavigation } from "@react-navigation/native";
import History from "lucide-react-native/icons/history";
import { PressableIcon } from "#/design/buttons/PressableIcon";
import { useMediaQueries } from "#/design/text/useMediaQueries";
import { atomColors } from "#/design/tokens/atomColors";
import { getHeaderIconSize } from "#/design/tokens/sizes";
import type { AppNavigation } from "#/routes/params";
import { Routes } from "#/routes/routes";
import { useSessionLogging } from "#/session_log/useSessionLogging";
import { useAppText } from "#/texts/appText";

/** Opens the session log, if the user has one. */
export function SessionLoggingIndicator() {
  const navigation = useNavigation<AppNavigation>();
  const { isTablet } = useMediaQueries();
  const label = useAppText("sessionLog_shortcutLabel");
  const { featureAvailable } = useSessionLogging();
  if (!featureAvailable) return null;
  const size = getHeaderIconSize(isTablet, 24);
  return (
    <PressableIcon
      iconWidth={size}
      accessibilityLabel={label}
      onPress={() => navigation.navigate(Routes.SessionLog)}
    >
      {({ pressed }) => (
        <History
          width={size}
          height={size}
          color={pressed ? atomColors.N60SpanishGray : atomColors.N80Jet}
        />
      )}
    </PressableIcon>
  );
}
