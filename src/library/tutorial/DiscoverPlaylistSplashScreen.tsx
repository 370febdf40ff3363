/*
 * Shows the tutorial's opening screen: a picture, a heading, a description with the current number
 * of playlists, and two buttons. Continuing leads to the choice of a playlist, while declining is
 * logged and leads to the home tab. The picture measures the room that the layout leaves it and
 * disappears if that is too little, so that texts and buttons remain usable on low screens or with
 * large fonts.
 */
import { useNavigation } from "@react-navigation/native";
import { useState } from "react";
import { ScrollView, StyleSheet, View } from "react-native";
import { CallToActionButton } from "#/design/buttons/CallToActionButton";
import { TextButton } from "#/design/buttons/TextButton";
import { ListPicture } from "#/design/pictures/ListPicture";
import { AppTextBoldSecondary, AppTextSecondary } from "#/design/text/AppText";
import { useMediaQueries } from "#/design/text/useMediaQueries";
import { colorThemes } from "#/design/themes/colorThemes";
import { atomColors } from "#/design/tokens/atomColors";
import { designSystemSizes } from "#/design/tokens/sizes";
import { showTabs } from "#/routes/openInTab";
import type { AppNavigation } from "#/routes/params";
import { Routes, Tabs } from "#/routes/routes";
import { amplitudeLogger } from "#/services/telemetry/amplitudeLogger";
import { useAppSelector } from "#/state/storeAccess";
import { fillPlaceholders, useAppText } from "#/texts/appText";
import { selectNormalizedContentGroups } from "#/texts/contentGroupsSection";

const ASPECT_RATIO = 1.3;
/**
 * A picture exactly this high is still shown; a lower one is dropped.
 */
const LOWEST_PICTURE = 100;

/** Begins the playlist tutorial. */
export function DiscoverPlaylistSplashScreen() {
  const navigation = useNavigation<AppNavigation>();
  // The width limits the description: above 1000 it gets at most 700, above 700 at most 500, so a
  // window 800 wide gives 500. Narrower ones set no limit.
  const { width, height, isLowScreen } = useMediaQueries();
  // Selects the number and not the filtered array, which would be a new object at each run and
  // look like a change.
  const playlistCount = useAppSelector(
    (state) =>
      Object.values(selectNormalizedContentGroups(state)).filter(({ type }) => type === "Playlist")
        .length,
  );
  const description = fillPlaceholders(useAppText("playlistDemo_SplashScreenDescription"), {
    total_contentGroupPlaylist_count: playlistCount,
  });
  const skip = () => {
    amplitudeLogger.logSkippedTryPlaylistTutorial(Routes.TutorialSplashScreen);
    showTabs(navigation, { screen: Tabs.TabHome });
  };
  return (
    <View style={styles.screen}>
      {/* Turned, the phone may have room for it again. */}
      <Illustration key={height} />
      <ScrollView style={styles.texts} contentContainerStyle={styles.textColumn}>
        <AppTextBoldSecondary
          role="heading"
          fontSizeMultiplier={2.2}
          maxFontSizeMultiplier={3}
          numberOfLines={2}
          adjustsFontSizeToFit
          style={styles.centered}
        >
          {useAppText("playlistDemo_SplashScreen")}
        </AppTextBoldSecondary>
        <AppTextSecondary
          fontSizeMultiplier={17 / 15}
          maxFontSizeMultiplier={2}
          style={[
            styles.centered,
            { maxWidth: width > 1000 ? 700 : width > 700 ? 500 : undefined },
          ]}
        >
          {description}
        </AppTextSecondary>
      </ScrollView>
      <View style={[styles.buttons, isLowScreen && styles.inLine]}>
        <CallToActionButton
          text={useAppText("continue")}
          colorTheme={colorThemes.playlist.button}
          pressableStyle={styles.continue}
          onPress={() => navigation.navigate(Routes.TutorialSelectPlaylist)}
        />
        <TextButton text={useAppText("notNow")} buttonVariation="secondary" onPress={skip} />
      </View>
    </View>
  );
}

/** Gives its room to the texts where there is little. */
function Illustration() {
  // Unset until the first layout, so the picture is drawn only once its real size is known.
  const [box, setBox] = useState<{ width: number; height: number }>();
  // Nothing in here sets this back to false, since without the view there is no layout to measure.
  // The screen therefore uses its height as the key: a turn of the phone mounts a new
  // Illustration, which measures again.
  const [isTooLow, setIsTooLow] = useState(false);
  if (isTooLow) return null;
  return (
    <View
      style={styles.picture}
      onLayout={({ nativeEvent }) => {
        const { width, height } = nativeEvent.layout;
        if (height < LOWEST_PICTURE) setIsTooLow(true);
        else setBox({ width, height });
      }}
    >
      {box ? <ListPicture {...box} /> : null}
    </View>
  );
}

/**
 * Shrinking is weighted by size. With a picture 400 high and texts 300 high, the weights are 20 ×
 * 400 = 8000 and 1 × 300, so the picture gives up about 96% of what is lacking. The texts keep at
 * least 120 and scroll inside that.
 */
const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: atomColors.N10White },
  picture: {
    width: "100%",
    maxWidth: 520,
    alignSelf: "center",
    aspectRatio: ASPECT_RATIO,
    // Shrinks long before the texts do.
    flexShrink: 20,
  },
  texts: { flexGrow: 0, flexShrink: 1, minHeight: 120 },
  textColumn: {
    alignItems: "center",
    gap: 12,
    padding: designSystemSizes.layout.insetGutter,
  },
  centered: { textAlign: "center" },
  buttons: { alignItems: "center", gap: 8, paddingVertical: 24 },
  inLine: { flexDirection: "row", justifyContent: "center", gap: 24, paddingTop: 0 },
  continue: { minWidth: 250, minHeight: 48 },
});
