/*
 * Lets the user jump from the current playlist to another, choosing from personal or clinic
 * playlists. The current one is found through the route's parameters; it decides which group is
 * shown first, which row is marked and where the list starts. Pills for switching appear only when
 * both groups have entries. Picking a row closes the sheet through the app state and then
 * navigates, unless the row is the current playlist.
 */
import { useNavigation } from "@react-navigation/native";
import { useRef, useState } from "react";
import { type FlatList, ScrollView, StyleSheet } from "react-native";
import { Pill } from "#/design/cards/Pill";
import { BottomSheetOrModalTitleRow } from "#/design/headers/BottomSheetOrModalTitleRow";
import type { ImageName } from "#/design/images/imageNames";
import { BottomSheet, type SnapPoints } from "#/design/sheets/BottomSheet";
import { BottomSheetFlatList } from "#/design/sheets/BottomSheetFlatList";
import type { SheetHandle } from "#/design/sheets/SheetHandle";
import { designSystemSizes } from "#/design/tokens/sizes";
import { isWebBuild } from "#/platform/target";
import type { AppNavigation } from "#/routes/params";
import type { Playlist } from "#/services/records";
import { selectCurrentRouteParams } from "#/state/settingsSection";
import { useAppDispatch, useAppSelector } from "#/state/storeAccess";
import { setShowPlaylistAndAreaPicker } from "#/state/uiSection";
import { useAppText } from "#/texts/appText";
import { selectClinicPlaylists, selectDevicePlaylists } from "../playlistsSection";
import { useFetchedClinicPlaylists } from "../useFetchedClinicPlaylists";
import { openPlaylist } from "./openPlaylist";
import { PlaylistListItem } from "./PlaylistListItem";
import { usePlaylistListItemHeight } from "./playlistListItemHeight";
import { useClinicByline } from "./useClinicByline";

const heights: SnapPoints = ["70%", "95%"];
const personalPicture: ImageName = "PLAYLIST";

/** The global sheet that leads from one playlist to another. */
export function PlaylistPickerBottomSheet() {
  const dispatch = useAppDispatch();
  const navigation = useNavigation<AppNavigation>();
  const sheet = useRef<SheetHandle>(null);
  // The parameters belong to whichever route is current, so the id may be missing and its type is
  // not known.
  const params = useAppSelector(selectCurrentRouteParams) as { playlistId?: unknown } | undefined;
  // Accepts a number or a numeric string. Without an id the text is "undefined", which parses to
  // NaN; NaN equals no id, so no row is marked and picking any row navigates.
  const currentId = Number.parseInt(String(params?.playlistId), 10);
  const personal = useAppSelector(selectDevicePlaylists);
  const clinicPlaylists = useAppSelector(selectClinicPlaylists);
  // The function runs only at mounting. Later changes to the personal playlists do not move the
  // user to another group; from then on only the pills do.
  const [showsPersonal, setShowsPersonal] = useState(() =>
    personal.some(({ id }) => id === currentId),
  );
  // These are hooks, so they are read here once rather than in renderItem, which runs for each row
  // and is not a component.
  const texts = {
    playlists: useAppText("playlists"),
    clinicPlaylists: useAppText("playlists_clinicPlaylists"),
    yourPlaylists: useAppText("playlists_yourPlaylists"),
    clinicByline: useClinicByline(),
  };
  // Called for its effect alone; the playlists are read from the store by the selector above.
  useFetchedClinicPlaylists();
  const rowHeight = usePlaylistListItemHeight();
  const shown = showsPersonal ? personal : clinicPlaylists;
  // This is the position within the group being shown, so it is -1 when the current playlist
  // belongs to the other group.
  const currentIndex = shown.findIndex(({ id }) => id === currentId);

  const list = useRef<FlatList<Playlist>>(null);
  // Runs when the list has been laid out, as there is nothing to scroll before that. With rows 80
  // high and the current playlist at index 5, the offset is 400. Index 0 is already at the top and
  // -1 has no row, so both are left alone. The same row height feeds getItemLayout, which lets the
  // list know positions of rows it has not rendered yet.
  const showCurrent = () => {
    if (currentIndex > 0)
      list.current?.scrollToOffset({ offset: currentIndex * rowHeight, animated: false });
  };

  // Closes through the sheet's handle, whereas pick clears the flag in the app state directly.
  const close = () => sheet.current?.close();
  // Choosing the current playlist just closes the sheet, which avoids opening the same screen
  // again.
  const pick = (playlistId: number) => {
    dispatch(setShowPlaylistAndAreaPicker(false));
    if (playlistId !== currentId) openPlaylist(navigation, playlistId);
  };

  return (
    <BottomSheet
      bottomSheetRef={sheet}
      snapPoints={heights}
      contentIsScrollable
      onClose={() => dispatch(setShowPlaylistAndAreaPicker(false))}
    >
      <BottomSheetOrModalTitleRow title={texts.playlists} onCancelPress={close} />
      {personal.length > 0 && clinicPlaylists.length > 0 ? (
        <ScrollView
          horizontal
          showsHorizontalScrollIndicator={isWebBuild}
          style={styles.strip}
          contentContainerStyle={styles.pills}
        >
          <Pill
            label={texts.playlists}
            selected={showsPersonal}
            onSelected={() => setShowsPersonal(true)}
          />
          <Pill
            label={texts.clinicPlaylists}
            selected={!showsPersonal}
            onSelected={() => setShowsPersonal(false)}
          />
        </ScrollView>
      ) : null}
      <BottomSheetFlatList
        // A new list for each pill, which starts at the current playlist.
        key={String(showsPersonal)}
        data={shown}
        keyExtractor={({ id }) => String(id)}
        getItemLayout={(_rows, index) => ({ length: rowHeight, offset: rowHeight * index, index })}
        innerRef={list}
        onLayout={showCurrent}
        renderItem={({ item: { id, name, imageUrl } }) => (
          <PlaylistListItem
            name={name}
            image={showsPersonal ? personalPicture : imageUrl}
            subTitle={showsPersonal ? texts.yourPlaylists : texts.clinicByline}
            isSelected={id === currentId}
            useArrowIcon
            onClick={() => pick(id)}
          />
        )}
      />
    </BottomSheet>
  );
}

const styles = StyleSheet.create({
  strip: { flexGrow: 0, flexShrink: 0, marginBottom: 12 },
  pills: { gap: 8, paddingHorizontal: designSystemSizes.layout.insetGutter },
});
