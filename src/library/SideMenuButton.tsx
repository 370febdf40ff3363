import Menu from "lucide-react-native/icons/menu";
import { PressableIcon, PressAreaAlignment } from "#/design/buttons/PressableIcon";
import { useMediaQueries } from "#/design/text/useMediaQueries";
import { atomColors } from "#/design/tokens/atomColors";
import { getHeaderIconSize } from "#/design/tokens/sizes";
import { useAppText } from "#/texts/appText";

export function SideMenuButton({ onPress }: { onPress: () => void }) {
  const { isTablet } = useMediaQueries();
  const width = getHeaderIconSize(isTablet, 22);
  return (
    <PressableIcon
      iconWidth={width}
      pressAreaAlignment={PressAreaAlignment.Left}
      accessibilityLabel={useAppText("accessibility_settings")}
      onPress={onPress}
      testID="side-menu-button"
    >
      {({ pressed }) => (
        <Menu
          width={width}
          height={getHeaderIconSize(isTablet, 23)}
          color={pressed ? atomColors.N60SpanishGray : atomColors.N80Jet}
        />
      )}
    </PressableIcon>
  );
}
