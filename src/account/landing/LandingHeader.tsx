/*
 * Renders a white header row with one globe button, which navigates to the language selector. The
 * icon size is worked out once from the tablet flag and handed both to the pressable and to the
 * globe it wraps, so the two agree. The pressable passes its pressed state to the globe, which
 * turns gray while it is held down.
 */
import { useNavigation } from "@react-navigation/native";
import Globe from "lucide-react-native/icons/globe";
import { StyleSheet, View } from "react-native";
import { PressableIcon, PressAreaAlignment } from "#/design/buttons/PressableIcon";
import { HeaderWrapper } from "#/design/headers/HeaderWrapper";
import { useMediaQueries } from "#/design/text/useMediaQueries";
import { atomColors } from "#/design/tokens/atomColors";
import { getHeaderIconSize, headerVariables } from "#/design/tokens/sizes";
import type { AppNavigation } from "#/routes/params";
import { Routes } from "#/routes/routes";
import { useAppText } from "#/texts/appText";

/** Lets the user choose another language. */
export function LandingHeader() {
  const navigation = useNavigation<AppNavigation>();
  const { isTablet } = useMediaQueries();
  // The button shows no text, so this label is all that a screen reader has to announce.
  const label = useAppText("aboutChangeLanguage");
  const size = getHeaderIconSize(isTablet, 20);
  return (
    <HeaderWrapper specialLittleStylingRules={styles.header}>
      <View style={styles.row}>
        <PressableIcon
          iconWidth={size}
          pressAreaAlignment={PressAreaAlignment.Right}
          accessibilityLabel={label}
          onPress={() => navigation.navigate(Routes.UserLanguageSelector)}
        >
          {({ pressed }) => (
            <Globe
              width={size}
              height={size}
              color={pressed ? atomColors.N60SpanishGray : atomColors.N90EerieBlack}
            />
          )}
        </PressableIcon>
      </View>
    </HeaderWrapper>
  );
}

/**
 * The row's flex-end, not the button itself, is what puts the globe at the end of the line.
 */
const styles = StyleSheet.create({
  header: { backgroundColor: atomColors.N10White },
  row: {
    height: headerVariables.defaultHeight,
    flexDirection: "row",
    alignItems: "center",
    justifyContent: "flex-end",
  },
});
