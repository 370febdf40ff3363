import { useNavigation, useRoute } from "@react-navigation/native";
import { useLayoutEffect, useMemo, useRef, useState } from "react";
import { FlatList, StyleSheet, View } from "react-native";
import { FoundCount } from "#/design/announcements/FoundCount";
import { TextButton } from "#/design/buttons/TextButton";
import { ActivityIndicator } from "#/design/buttons/ActivityIndicator";
import { AppImage } from "#/design/images/AppImage";
import { SearchBar } from "#/design/inputs/SearchBar";
import { LoadFailure } from "#/design/states/LoadFailure";
import { AppTextBoldSecondary } from "#/design/text/AppText";
import { colorThemes } from "#/design/themes/colorThemes";
import { atomColors } from "#/design/tokens/atomColors";
import { designSystemSizes, pageColumn } from "#/design/tokens/sizes";
import { keyboard } from "#/platform/keyboard";
import { leaveScreen } from "#/routes/leaveScreen";
import { watchPlace } from "#/routes/watchPlace";
import type { AppNavigation, RouteParams } from "#/routes/params";
import type { PlaylistIcon } from "#/services/records";
import { useLoaded } from "#/services/useLoaded";
import { useAppDispatch, useAppSelector } from "#/state/storeAccess";
import { setPendingPlaylistIconSelection } from "#/state/uiSection";
import { fillPlaceholders, useAppText } from "#/texts/appText";
import { showNotice } from "#/texts/eventTexts";
import { forgetGonePlaylist } from "../playlistChanges";
import { fetchPlaylistIcons, savePlaylistIcon } from "../playlistIcons";
import { getPlaylistImage } from "../playlistImage";
import { selectPlaylistById } from "../playlistsSection";
import { whileLoading } from "../sheets/whileLoading";
import { IconCell } from "./IconCell";
import { findIcons, GAP, getColumnCount, layOutIcons } from "./iconGrid";

const noIcons: PlaylistIcon[] = [];
const { button, header } = colorThemes.playlist;

/** Chooses a playlist's picture: for the editor, which saves it later, or at once. */
export function IconPicker() {
  const navigation = useNavigation<AppNavigation>();
  const dispatch = useAppDispatch();
  const params = useRoute().params as RouteParams["GlobalIconPicker"] | undefined;
  const { playlistId, mode, clinicId } = params ?? {};
  const found = useAppSelector((state) => selectPlaylistById(state, playlistId));
  const currentIconUrl = params?.currentIconUrl ?? found?.playlist.imageUrl;
  const { value, failure, isLoading, reload } = useLoaded("icons", fetchPlaylistIcons);
  const icons = value ?? noIcons;
  const [query, setQuery] = useState("");
  const [chosenId, setChosenId] = useState<PlaylistIcon["id"]>();
  const [gridWidth, setGridWidth] = useState(0);
  const [isRefreshing, setIsRefreshing] = useState(false);
  const columns = getColumnCount(gridWidth);
  const lines = useMemo(
    () => layOutIcons(findIcons(icons, query), columns),
    [icons, query, columns],
  );
  // The playlist's own icon until the user chooses another one.
  const selected = icons.find(({ id, url }) =>
    chosenId === undefined ? url === currentIconUrl : id === chosenId,
  );

  const isSelected = (icon?: PlaylistIcon) => icon !== undefined && icon === selected;

  const save = async () => {
    if (!selected || playlistId === undefined) return;
    const isStillHere = watchPlace(navigation);
    if (mode === "deferred")
      dispatch(setPendingPlaylistIconSelection({ playlistId, icon: selected }));
    else {
      const address = { playlistId, clinicId };
      const outcome = await whileLoading(() => savePlaylistIcon(address, selected));
      if (outcome === "gone") forgetGonePlaylist(address);
      if (outcome === "failed") {
        showNotice("genericError_withTryAgain");
        return;
      }
    }
    if (isStillHere()) leaveScreen(navigation);
  };
  useHeader(save, selected !== undefined && playlistId !== undefined);

  const refresh = () => {
    setIsRefreshing(true);
    void reload().finally(() => setIsRefreshing(false));
  };
  const nothingFound = fillPlaceholders(useAppText("phraseSelector_noResultsHeader"), {
    search_term: query.trim(),
  });
  const search = useAppText("search");

  return (
    <View style={styles.screen}>
      <View style={[styles.preview, { backgroundColor: header.backgroundColor }]}>
        <AppImage
          name={getPlaylistImage(
            { imageUrl: selected?.url ?? currentIconUrl },
            clinicId !== undefined,
          )}
          size={36}
          tintColor={atomColors.N10White}
        />
      </View>
      <SearchBar
        searchString={query}
        onInputChanged={setQuery}
        onSearchClear={() => setQuery("")}
        placeholder={search}
        containerStyle={styles.search}
      />
      <FoundCount count={query.trim() ? lines.flat().filter(Boolean).length : undefined} />
      <View
        role="radiogroup"
        style={styles.grid}
        onLayout={({ nativeEvent }) => setGridWidth(nativeEvent.layout.width - 2 * gutter)}
      >
        {failure && !value ? (
          <LoadFailure onRetry={reload} />
        ) : isLoading && !value ? (
          <ActivityIndicator size="small" style={styles.loading} />
        ) : (
          <FlatList
            data={lines}
            keyExtractor={(line) => String(line[0]?.id)}
            extraData={selected}
            refreshing={isRefreshing}
            onRefresh={refresh}
            {...keyboard.dismissedByDrag}
            keyboardShouldPersistTaps="handled"
            contentContainerStyle={styles.lines}
            ListEmptyComponent={
              <AppTextBoldSecondary style={styles.empty}>{nothingFound}</AppTextBoldSecondary>
            }
            renderItem={({ item: line, index }) => (
              <View style={styles.line}>
                {line.map((icon, column) => (
                  <IconCell
                    key={icon?.id ?? `none ${column}`}
                    icon={icon}
                    isSelected={isSelected(icon)}
                    // The first one too, since the chosen one may not be drawn yet.
                    isEntry={isSelected(icon) || (index === 0 && column === 0)}
                    onPress={setChosenId}
                  />
                ))}
              </View>
            )}
          />
        )}
      </View>
    </View>
  );
}

/** The header's button always saves what is chosen when it is pressed. */
function useHeader(save: () => Promise<void>, canSave: boolean): void {
  const navigation = useNavigation<AppNavigation>();
  const title = useAppText("changeIcon");
  const done = useAppText("done");
  const latestSave = useRef(save);
  useLayoutEffect(() => {
    latestSave.current = save;
  });
  useLayoutEffect(() => {
    navigation.setOptions({
      headerTitle: title,
      headerRight: () => (
        <TextButton
          text={done}
          colorTheme={button}
          disabled={!canSave}
          onPress={() => latestSave.current()}
        />
      ),
    });
  }, [navigation, title, done, canSave]);
}

const { gutter } = designSystemSizes.layout;

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: atomColors.N10White },
  preview: {
    width: 72,
    height: 72,
    alignItems: "center",
    justifyContent: "center",
    alignSelf: "center",
    borderRadius: 12,
    marginVertical: 12,
  },
  search: { ...pageColumn, backgroundColor: "transparent" },
  grid: { ...pageColumn, flex: 1, paddingHorizontal: gutter },
  loading: { flex: 1 },
  lines: { gap: GAP, paddingTop: 4, paddingBottom: 32 },
  line: { flexDirection: "row", justifyContent: "center", gap: GAP },
  empty: { textAlign: "center", marginTop: 24 },
});
