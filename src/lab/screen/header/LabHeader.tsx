/*
 * Lays out the lab's header: menu and clearing on the left, mode, speech output and execution mode
 * in the middle, settings on the right. What it shows comes from the settings and surroundings
 * passed in and from the watched state of the desk and its lab; presses go back to the desk as
 * changed settings, a stop or a clear. On a narrow screen the middle group moves to a second line.
 * Choosing a mode is left to the parent through onChooseMode.
 */
import { useNavigation } from "@react-navigation/native";
import Cloud from "lucide-react-native/icons/cloud";
import CloudOff from "lucide-react-native/icons/cloud-off";
import Settings from "lucide-react-native/icons/settings";
import Trash2 from "lucide-react-native/icons/trash-2";
import Volume2 from "lucide-react-native/icons/volume-2";
import VolumeX from "lucide-react-native/icons/volume-x";
import { StyleSheet, View } from "react-native";
import { HeaderWrapper } from "#/design/headers/HeaderWrapper";
import { useMediaQueries } from "#/design/text/useMediaQueries";
import { headerVariables } from "#/design/tokens/sizes";
import { useDashboardSideMenu } from "#/library/DashboardSideMenuContext";
import { SessionLoggingIndicator } from "#/library/SessionLoggingIndicator";
import { SideMenuButton } from "#/library/SideMenuButton";
import { useOfflineText } from "#/offline/texts/useOfflineText";
import { keyboard } from "#/platform/keyboard";
import type { AppNavigation } from "#/routes/params";
import { GlobalRoutes } from "#/routes/routes";
import { selectTextScaleMultiplier } from "#/state/settingsSection";
import { useAppSelector } from "#/state/storeAccess";
import { useWatched } from "#/platform/Watched";
import type { LabSituation } from "../labSituation";
import { HeaderIconButton } from "./HeaderIconButton";
import { ServiceModeButton } from "./ServiceModeButton";

/** Six buttons and the mode stand beside each other from this width on. */
const ONE_LINE_WIDTH = 440;

interface LabHeaderProps extends LabSituation {
  onChooseMode: () => void;
}

export function LabHeader({ desk, surroundings, settings, onChooseMode }: LabHeaderProps) {
  const navigation = useNavigation<AppNavigation>();
  const { openMenu } = useDashboardSideMenu();
  const text = useOfflineText();
  const { width, isTablet } = useMediaQueries();
  const hasLargeText = useAppSelector(selectTextScaleMultiplier) > 1.3;
  // Large text takes the second line on a phone at any width: at 500 wide with a multiplier of 1.5
  // a phone is narrow and a tablet is not. Below 440 both are.
  const isNarrow = width < ONE_LINE_WIDTH || (hasLargeText && !isTablet);
  // Until the desk is ready the header's own buttons are disabled; only the side menu can still be
  // opened.
  const isReady = useWatched(desk.state, (choices) => choices.isReady);
  // With no segments there is nothing to clear, so the button for it is left out altogether.
  const hasSpoken = useWatched(desk.lab.state, ({ segments }) => segments.length > 0);
  const isOffline = surroundings.executionMode === "offline";
  // Wraps a way out of the lab into a press handler. The keyboard is dismissed and the desk told
  // to stop before going, but the stop is not awaited, so leaving is never held up by it.
  const leaveFor = (go: () => void) => () => {
    keyboard.dismiss();
    void desk.stop();
    go();
  };
  const clear = () => {
    keyboard.dismiss();
    desk.clear();
  };
  const group = [styles.group, isTablet && styles.spacious];

  // Built in one place and rendered in exactly one of two: inside the line when there is room,
  // below it when narrow.
  const choices = (
    <View style={[group, isNarrow && styles.below]}>
      <ServiceModeButton mode={settings.mode} disabled={!isReady} onPress={onChooseMode} />
      <HeaderIconButton
        label="Speech output"
        icon={settings.automaticPlayback ? Volume2 : VolumeX}
        isSelected={settings.automaticPlayback}
        disabled={!isReady || !surroundings.speechOutput}
        onPress={() => void desk.changeSettings({ automaticPlayback: !settings.automaticPlayback })}
      />
      <HeaderIconButton
        label={text(isOffline ? "offline_mode" : "offline_onlineMode")}
        icon={isOffline ? CloudOff : Cloud}
        isSelected={isOffline}
        disabled={!isReady}
        onPress={() =>
          void desk.changeSettings({ executionMode: isOffline ? "online" : "offline" })
        }
      />
    </View>
  );

  // The outer groups each take an equal share of the line, which keeps the choices in the middle
  // although the left group grows and shrinks with its buttons. The empty flexible space stays
  // when the choices move below.
  return (
    <HeaderWrapper>
      <View style={styles.line}>
        <View style={[group, styles.side]}>
          <SideMenuButton onPress={leaveFor(openMenu)} />
          {!isOffline && <SessionLoggingIndicator />}
          {hasSpoken && (
            <HeaderIconButton
              label="Clear conversation"
              icon={Trash2}
              disabled={!isReady}
              onPress={clear}
            />
          )}
        </View>
        {!isNarrow && choices}
        <View style={[group, styles.side, styles.end]}>
          <HeaderIconButton
            label="Lab settings"
            icon={Settings}
            baseSize={23}
            isLast
            disabled={!isReady}
            onPress={leaveFor(() => navigation.navigate(GlobalRoutes.LabSettings))}
          />
        </View>
      </View>
      {isNarrow && choices}
    </HeaderWrapper>
  );
}

const styles = StyleSheet.create({
  line: {
    minHeight: headerVariables.defaultHeight,
    flexDirection: "row",
    alignItems: "center",
    justifyContent: "space-between",
  },
  group: { flexDirection: "row", alignItems: "center" },
  spacious: { gap: 8 },
  side: { flex: 1 },
  end: { justifyContent: "flex-end" },
  below: { justifyContent: "center", gap: 4, marginTop: -6 },
});
