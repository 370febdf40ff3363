/*
 * Lists the playlists offered for the tutorial and lets the user choose one. The ids come from an
 * entry point in the store and are matched with the loaded content groups; pressing a row only
 * marks it. The button in the band at the bottom stays disabled until something is chosen, then
 * passes the id to the next screen as a route parameter.
 */
import { useNavigation } from "@react-navigation/native";
import { useState } from "react";
import { FlatList, StyleSheet, View } from "react-native";
import { ContentGroupListRow } from "#/content/groups/ContentGroupListRow";
import { CallToActionButton } from "#/design/buttons/CallToActionButton";
import { AppTextHeaderBold, AppTextSecondary } from "#/design/text/AppText";
import { useMediaQueries } from "#/design/text/useMediaQueries";
import { colorThemes } from "#/design/themes/colorThemes";
import { atomColors } from "#/design/tokens/atomColors";
import { designSystemSizes, pageColumn } from "#/design/tokens/sizes";
import type { AppNavigation } from "#/routes/params";
import { Routes } from "#/routes/routes";
import { useAppSelector } from "#/state/storeAccess";
import { fillPlaceholders, useAppText } from "#/texts/appText";
import { selectContentEntryPointsState } from "#/texts/contentEntryPointsSection";
import { selectNormalizedContentGroups } from "#/texts/contentGroupsSection";
import { SvgWhiteFadeTopToBottom } from "./SvgWhiteFadeTopToBottom";

/** Chooses the playlist that the tutorial tries. */
export function SelectPlaylistTutorial() {
  const navigation = useNavigation<AppNavigation>();
  const { isLowScreen } = useMediaQueries();
  // Undefined means that nothing is chosen yet. The checks compare with undefined, so an id of 0
  // would count as a choice.
  const [chosenId, setChosenId] = useState<number>();
  const groups = useAppSelector(selectNormalizedContentGroups);
  // Undefined as long as the store has no such entry point; the list is then empty.
  const offeredIds = useAppSelector(
    (state) => selectContentEntryPointsState(state).entryPoints.tutorial_playlists?.contentGroupIds,
  );
  // Keeps the order of the ids and leaves out groups that aren't in the store or have no name to
  // show. With ids 5, 9 and 7 and no group 9, the rows are 5 and 7.
  const offered = (offeredIds ?? []).flatMap((id) => {
    const group = groups[id];
    return group?.displayName ? [group] : [];
  });
  const title = useAppText("selectAPlaylist");
  const description = fillPlaceholders(useAppText("playlistDemo_SelectPlaylistDescription"), {
    playlists_demo_count: offeredIds?.length ?? "",
    professional_fields_count: "38",
    total_phrase_count: "3400",
  });
  return (
    <View style={styles.screen}>
      <FlatList
        data={offered}
        extraData={chosenId}
        keyExtractor={({ id }) => String(id)}
        ListHeaderComponent={
          <View style={styles.top}>
            <AppTextHeaderBold role="heading" fontSizeMultiplier={2.2}>
              {title}
            </AppTextHeaderBold>
            <AppTextSecondary>{description}</AppTextSecondary>
          </View>
        }
        ListFooterComponent={<View style={styles.end} />}
        renderItem={({ item }) => (
          <ContentGroupListRow
            contentGroup={item}
            isTutorial
            selected={item.id === chosenId}
            onContentGroupPressed={({ id }) => setChosenId(id)}
          />
        )}
      />
      <View style={[styles.band, isLowScreen && styles.lowBand]}>
        <SvgWhiteFadeTopToBottom />
        <CallToActionButton
          text={useAppText("continue")}
          colorTheme={colorThemes.playlist.button}
          pressableStyle={styles.button}
          disabled={chosenId === undefined}
          onPress={() => {
            // The disabled button doesn't tell TypeScript that an id is there; this check does.
            if (chosenId !== undefined)
              navigation.navigate(Routes.TutorialTryPlaylist, { contentGroupId: chosenId });
          }}
        />
      </View>
    </View>
  );
}

/**
 * The list's footer is as high as the band that covers its end, so the last row can be scrolled
 * clear of it; change both heights together. With "box-none" the band itself takes no touches, so
 * rows beside the button can still be pressed.
 */
const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: atomColors.N10White },
  top: { ...pageColumn, gap: 8, padding: designSystemSizes.layout.gutter },
  end: { height: 120 },
  band: {
    position: "absolute",
    left: 0,
    right: 0,
    bottom: 0,
    height: 120,
    justifyContent: "flex-end",
    paddingHorizontal: 40,
    paddingBottom: 40,
    pointerEvents: "box-none",
  },
  lowBand: { height: 90, paddingBottom: 12 },
  button: { width: "100%", maxWidth: 500, alignSelf: "center" },
});
