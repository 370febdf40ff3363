import { useNavigation } from "@react-navigation/native";
import ChevronLeft from "lucide-react-native/icons/chevron-left";
import { StyleSheet, View } from "react-native";
import { PressableIcon, PressAreaAlignment } from "#/design/buttons/PressableIcon";
import { HeaderWrapper } from "#/design/headers/HeaderWrapper";
import type { StackHeaderOptions } from "#/design/headers/StackHeaderOptions";
import { AppTextBoldSecondary } from "#/design/text/AppText";
import { TextSizeLimit } from "#/design/text/TextSizeLimit";
import { useMediaQueries } from "#/design/text/useMediaQueries";
import { atomColors } from "#/design/tokens/atomColors";
import { getHeaderIconSize, headerVariables, MIN_PRESSABLE_SIZE } from "#/design/tokens/sizes";
import { leaveScreen } from "#/routes/leaveScreen";
import type { AppNavigation } from "#/routes/params";
import { useAppText } from "#/texts/appText";

interface AccountHeaderProps {
  options: Pick<StackHeaderOptions, "headerTitle" | "headerRight">;
}

/** The header of the screens for signing in and up. */
export function AccountHeaderSettings({
  options: { headerTitle, headerRight },
}: AccountHeaderProps) {
  const navigation = useNavigation<AppNavigation>();
  const { isTablet } = useMediaQueries();
  const backLabel = useAppText("accessibility_goBack");
  const width = getHeaderIconSize(isTablet, 20);

  return (
    <HeaderWrapper>
      <View style={styles.row}>
        {typeof headerTitle === "string" && headerTitle !== "" && (
          <View style={styles.title} pointerEvents="none">
            <AppTextBoldSecondary
              role="heading"
              numberOfLines={1}
              fontSizeMultiplier={1.1}
              maxFontSizeMultiplier={headerVariables.largestTitle}
            >
              {headerTitle}
            </AppTextBoldSecondary>
          </View>
        )}
        <PressableIcon
          iconWidth={width}
          pressAreaAlignment={PressAreaAlignment.Left}
          accessibilityLabel={backLabel}
          onPress={() => leaveScreen(navigation)}
        >
          {({ pressed }) => (
            <View style={{ opacity: pressed ? 0.5 : 1 }}>
              <ChevronLeft
                width={width}
                height={getHeaderIconSize(isTablet, 24)}
                color={atomColors.N90EerieBlack}
              />
            </View>
          )}
        </PressableIcon>
        <TextSizeLimit value={headerVariables.largestAction}>
          <View style={styles.right}>{headerRight?.({})}</View>
        </TextSizeLimit>
      </View>
    </HeaderWrapper>
  );
}

const styles = StyleSheet.create({
  row: {
    height: headerVariables.defaultHeight,
    flexDirection: "row",
    alignItems: "center",
    justifyContent: "space-between",
  },
  title: {
    ...StyleSheet.absoluteFill,
    alignItems: "center",
    justifyContent: "center",
    paddingHorizontal: MIN_PRESSABLE_SIZE + 8,
  },
  right: { minWidth: 44, alignItems: "flex-end" },
});
