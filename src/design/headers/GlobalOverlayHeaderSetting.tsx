import { useNavigation, type NavigationProp, type ParamListBase } from "@react-navigation/native";
import X from "lucide-react-native/icons/x";
import { View } from "react-native";
import { PressableIcon, PressAreaAlignment } from "#/design/buttons/PressableIcon";
import { useMediaQueries } from "#/design/text/useMediaQueries";
import { atomColors } from "#/design/tokens/atomColors";
import { getHeaderIconSize } from "#/design/tokens/sizes";
import { leaveScreen } from "#/routes/leaveScreen";
import { Routes, Tabs } from "#/routes/routes";
import { useAppText } from "#/texts/appText";
import { GenericHeaderSetting } from "./GenericHeaderSetting";
import type { StackHeaderProps } from "./StackHeaderOptions";

const home = { screen: Tabs.TabHome, params: { screen: Routes.Dashboard } };

/** The header of screens that lie over the tabs: a cross in place of the way back. */
export function GlobalOverlayHeaderSetting({ options, route }: StackHeaderProps) {
  const headerLeft = options.headerLeft ?? (() => <CloseButton />);
  return <GenericHeaderSetting route={route} options={{ ...options, headerLeft }} />;
}

function CloseButton() {
  const navigation = useNavigation<NavigationProp<ParamListBase>>();
  const { isTablet } = useMediaQueries();
  const size = getHeaderIconSize(isTablet, 20);
  return (
    <PressableIcon
      iconWidth={size}
      pressAreaAlignment={PressAreaAlignment.Left}
      accessibilityLabel={useAppText("accessibility_goBack")}
      onPress={() => leaveScreen(navigation, home)}
    >
      {({ pressed }) => (
        <View style={{ opacity: pressed ? 0.8 : 1 }}>
          <X width={size} height={size} color={atomColors.N90EerieBlack} />
        </View>
      )}
    </PressableIcon>
  );
}
