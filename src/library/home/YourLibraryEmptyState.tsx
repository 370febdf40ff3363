import { useNavigation } from "@react-navigation/native";
import { type StyleProp, StyleSheet, View, type ViewStyle } from "react-native";
import { CallToActionButton } from "#/design/buttons/CallToActionButton";
import { ListPicture } from "#/design/pictures/ListPicture";
import { AppTextBoldSecondary, AppTextSecondary } from "#/design/text/AppText";
import { ColorThemeType } from "#/design/themes/colorThemes";
import { useColorTheme } from "#/design/themes/useColorTheme";
import { designSystemSizes } from "#/design/tokens/sizes";
import { theme } from "#/design/tokens/theme";
import type { AppNavigation } from "#/routes/params";
import { Routes } from "#/routes/routes";
import { useAppText } from "#/texts/appText";
import { startPlaylist } from "../sheets/startPlaylist";

/** Explains an empty library and offers the tutorial and a new playlist. */
export function YourLibraryEmptyState({ style }: { style?: StyleProp<ViewStyle> }) {
  const navigation = useNavigation<AppNavigation>();
  const colorTheme = useColorTheme(ColorThemeType.playlist).button;
  return (
    <View style={[styles.frame, style]}>
      <ListPicture width={240} height={160} />
      <AppTextBoldSecondary fontSizeMultiplier={1.2} style={styles.text}>
        {useAppText("yourPlaylists_emptyStateHeader")}
      </AppTextBoldSecondary>
      <AppTextSecondary style={[styles.text, styles.explanation]}>
        {useAppText("yourPlaylists_emptyStateText")}
      </AppTextSecondary>
      <CallToActionButton
        text={useAppText("getStarted")}
        colorTheme={colorTheme}
        pressableStyle={styles.button}
        onPress={() => navigation.navigate(Routes.TutorialSplashScreen)}
      />
      <CallToActionButton
        text={useAppText("createPlaylist")}
        buttonVariation="secondary"
        colorTheme={colorTheme}
        pressableStyle={styles.button}
        onPress={() => startPlaylist()}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  frame: {
    alignItems: "center",
    gap: 12,
    paddingVertical: 12,
    paddingHorizontal: designSystemSizes.layout.gutter,
  },
  text: { maxWidth: 480, textAlign: "center" },
  explanation: { marginBottom: 12, color: theme.text.pale },
  button: { minWidth: 300 },
});
